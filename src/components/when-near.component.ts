import { NgTemplateOutlet } from '@angular/common';
import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  ElementRef,
  TemplateRef,
  afterNextRender,
  contentChild,
  inject,
  input,
  linkedSignal,
} from '@angular/core';

/** In pixels. */
const NEAR = 600;

/** Rows that are drawn together. */
export function stretchesOf<T>(rows: readonly T[], size: number): T[][] {
  return Array.from({ length: Math.ceil(rows.length / size) }, (_, index) =>
    rows.slice(index * size, (index + 1) * size),
  );
}

/**
 * A stretch of a long page that is drawn once it comes near the screen, and then stays:
 * `<app-when-near [height]="900"><ng-template>…</ng-template></app-when-near>`. Until then it only keeps the room.
 */
@Component({
  selector: 'app-when-near',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [NgTemplateOutlet],
  template: `
    @if (near()) {
      <ng-container *ngTemplateOutlet="content()" />
    }
  `,
  host: { '[style.display]': '"block"', '[style.height.px]': 'near() ? null : height()' },
})
export class WhenNear {
  /** About how high it will be. */
  readonly height = input.required<number>();
  /** Draws it wherever it is. */
  readonly now = input(false);
  protected readonly near = linkedSignal<boolean, boolean>({
    source: this.now,
    computation: (now, previous) => now || !!previous?.value,
  });
  protected readonly content = contentChild.required(TemplateRef);

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const destroyed = inject(DestroyRef);
    afterNextRender(async () => {
      const root = await host.closest('ion-content')?.getScrollElement();
      if (destroyed.destroyed) return;
      const look = (entries: IntersectionObserverEntry[]) => {
        if (!entries.some(({ isIntersecting }) => isIntersecting)) return;
        observer.disconnect();
        this.near.set(true);
      };
      const observer = new IntersectionObserver(look, { root, rootMargin: `${NEAR}px 0px` });
      observer.observe(host);
      destroyed.onDestroy(() => observer.disconnect());
    });
  }
}
