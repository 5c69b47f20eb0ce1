import { NgTemplateOutlet } from '@angular/common';
import {
  ApplicationRef,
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
  host: { '[style.display]': '"block"', '[style.min-height.px]': 'near() ? null : room()' },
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
  /** So many times as high as thought it was when it went. */
  private readonly times = signal(1);
  protected readonly room = computed(() => this.height() * this.times());

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const [app, destroyed] = [inject(ApplicationRef), inject(DestroyRef)];
    afterNextRender(async () => {
      const root = await host.closest('ion-content')?.getScrollElement();
      if (destroyed.destroyed) return;
      const look = (entries: IntersectionObserverEntry[]) => {
        const { isIntersecting, boundingClientRect } = entries.at(-1)!;
        const near = isIntersecting || (this.near() && !this.passing());
        if (near && !this.passing()) observer.disconnect();
        // Under another page it has no width, and nothing changes.
        if (near === this.near() || !boundingClientRect.width) return;
        const end = endOf(host);
        if (!near) this.times.set((end - host.offsetTop) / this.height());
        this.near.set(near);
        // An iPhone doesn't hold what is read in its place while something above it changes.
        if (!root || getComputedStyle(root).overflowAnchor === 'auto') return;
        if (boundingClientRect.bottom > root.getBoundingClientRect().top) return;
        app.tick();
        const moved = endOf(host) - end;
        if (moved) root.scrollTop += moved;
      };
      const observer = new IntersectionObserver(look, { root, rootMargin: `${NEAR}px 0px` });
      observer.observe(host);
      destroyed.onDestroy(() => observer.disconnect());
    });
  }
}

/** Where the next one begins: rows leave room between each other. */
function endOf(stretch: HTMLElement): number {
  const next = stretch.nextElementSibling;
  return next instanceof HTMLElement ? next.offsetTop : stretch.offsetTop + stretch.offsetHeight;
}
