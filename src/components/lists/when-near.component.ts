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

/** Distance from the screen at which content is rendered, in pixels. */
const NEAR = 600;

export function stretchesOf<T>(rows: readonly T[], size: number): T[][] {
  return Array.from({ length: Math.ceil(rows.length / size) }, (_, index) =>
    rows.slice(index * size, (index + 1) * size),
  );
}

/**
 * Renders a part of a long page once it comes near the screen:
 * `<app-when-near [height]="900"><ng-template>…</ng-template></app-when-near>`. Until then, there is an empty space of
 * the given height.
 */
@Component({
  selector: 'app-when-near',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [NgTemplateOutlet],
  template: `
    @if (near() || alwaysRender()) {
      <ng-container *ngTemplateOutlet="content(); context: { $implicit: near() }" />
    }
  `,
  host: { '[style.display]': '"block"', '[style.min-height.px]': 'near() ? null : placeholderHeight()' },
})
export class WhenNear {
  /** Approximate height of the content, in pixels. */
  readonly height = input.required<number>();
  readonly renderNow = input(false);
  readonly removeWhenFar = input(false, { transform: booleanAttribute });
  /**
   * Whether to render the template far from the screen, too. `let-near` is false there, so that the template can render
   * less.
   */
  readonly alwaysRender = input(false);
  protected readonly near = linkedSignal<boolean, boolean>({
    source: this.renderNow,
    computation: (now, previous) => now || !!previous?.value,
  });
  protected readonly content = contentChild.required(TemplateRef);
  /** The measured height of the removed content, as a multiple of `height`. */
  private readonly heightRatio = signal(1);
  protected readonly placeholderHeight = computed(() => this.height() * this.heightRatio());

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const app = inject(ApplicationRef);
    const destroyed = inject(DestroyRef);
    afterNextRender(async () => {
      const root = await host.closest('ion-content')?.getScrollElement();
      if (destroyed.destroyed) return;
      const update = (entries: IntersectionObserverEntry[]) => {
        const { isIntersecting, boundingClientRect } = entries.at(-1)!;
        const near = isIntersecting || (this.near() && !this.removeWhenFar());
        if (near && !this.removeWhenFar()) observer.disconnect();
        // While another page covers this one, the element has no width. Its content must then stay as it is.
        if (near === this.near() || !boundingClientRect.width) return;
        const end = endOf(host);
        if (!near) this.heightRatio.set((end - host.offsetTop) / this.height());
        this.near.set(near);
        // iPhones don't adjust the scroll position when content above the screen changes its height.
        if (!root || getComputedStyle(root).overflowAnchor === 'auto') return;
        if (boundingClientRect.bottom > root.getBoundingClientRect().top) return;
        app.tick();
        const moved = endOf(host) - end;
        if (moved) root.scrollTop += moved;
      };
      const observer = new IntersectionObserver(update, { root, rootMargin: `${NEAR}px 0px` });
      observer.observe(host);
      destroyed.onDestroy(() => observer.disconnect());
    });
  }
}

function endOf(element: HTMLElement): number {
  const next = element.nextElementSibling;
  return next instanceof HTMLElement ? next.offsetTop : element.offsetTop + element.offsetHeight;
}
