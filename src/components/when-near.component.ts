import { NgTemplateOutlet } from '@angular/common';
import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  ElementRef,
  TemplateRef,
  afterNextRender,
  booleanAttribute,
  computed,
  contentChild,
  inject,
  input,
  linkedSignal,
  signal,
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
    @if (near() || holds()) {
      <ng-container *ngTemplateOutlet="content(); context: { $implicit: near() }" />
    }
  `,
  host: { '[style.display]': '"block"', '[style.height.px]': 'near() ? null : room()' },
})
export class WhenNear {
  /** About how high it will be. */
  readonly height = input.required<number>();
  /** Draws it wherever it is. */
  readonly now = input(false);
  /** It goes again once it is far away. */
  readonly passing = input(false, { transform: booleanAttribute });
  /** Something in it is drawn also while the rest isn't: the template is told whether all of it is near. */
  readonly holds = input(false);
  protected readonly near = linkedSignal<boolean, boolean>({
    source: this.now,
    computation: (now, previous) => now || !!previous?.value,
  });
  protected readonly content = contentChild.required(TemplateRef);
  /** How high it was when it went, beside how high it was thought to be. */
  private readonly gone = signal({ height: 1, thought: 1 });
  protected readonly room = computed(() => (this.height() * this.gone().height) / this.gone().thought);

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const destroyed = inject(DestroyRef);
    afterNextRender(async () => {
      const root = await host.closest('ion-content')?.getScrollElement();
      if (destroyed.destroyed) return;
      const look = (entries: IntersectionObserverEntry[]) => {
        const { isIntersecting, boundingClientRect } = entries.at(-1)!;
        const near = isIntersecting || (this.near() && !this.passing());
        if (near && !this.passing()) observer.disconnect();
        // Under another page it has no width, and nothing changes.
        if (near === this.near() || !boundingClientRect.width) return;
        if (!near) this.gone.set({ height: heightOf(host), thought: this.height() });
        this.near.set(near);
      };
      const observer = new IntersectionObserver(look, { root, rootMargin: `${NEAR}px 0px` });
      observer.observe(host);
      destroyed.onDestroy(() => observer.disconnect());
    });
  }
}

/** With the room that the rows leave between each other. */
function heightOf(stretch: HTMLElement): number {
  const next = stretch.nextElementSibling;
  return next instanceof HTMLElement ? next.offsetTop - stretch.offsetTop : stretch.offsetHeight;
}
