import { NgTemplateOutlet } from '@angular/common';
import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  ElementRef,
  afterNextRender,
  computed,
  inject,
  input,
  signal,
  type TemplateRef,
} from '@angular/core';

/** Rows drawn above and below the screen, so that a quick finger meets no blank. */
const SPARE = 12;

/** Rows of one height, of which only those on the screen are in the document. */
@Component({
  selector: 'app-row-window',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [NgTemplateOutlet],
  template: `
    @for (row of shown(); track $index) {
      <ng-container *ngTemplateOutlet="template(); context: { $implicit: row }" />
    }
  `,
  host: {
    '[style.display]': '"block"',
    '[style.box-sizing]': '"border-box"',
    '[style.height.px]': 'rows().length * height()',
    '[style.padding-top.px]': 'from() * height()',
  },
})
export class RowWindow<T> {
  readonly rows = input.required<readonly T[]>();
  readonly height = input.required<number>();
  readonly template = input.required<TemplateRef<{ $implicit: T }>>();

  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly above = signal(0);
  private readonly visible = signal(0);

  /** Moves in steps, so that most scroll events change nothing. */
  protected readonly from = computed(() => {
    const first = Math.floor(this.above() / this.height() / SPARE) * SPARE - SPARE;
    return Math.max(0, Math.min(first, this.rows().length));
  });
  protected readonly shown = computed(() => {
    const count = Math.ceil(this.visible() / this.height()) + 3 * SPARE;
    return this.rows().slice(this.from(), this.from() + count);
  });

  constructor() {
    const destroyed = inject(DestroyRef);
    afterNextRender(async () => {
      const scroller = await this.host.closest('ion-content')?.getScrollElement();
      if (!scroller || destroyed.destroyed) return;
      const look = () => {
        this.visible.set(scroller.clientHeight);
        this.above.set(scroller.getBoundingClientRect().top - this.host.getBoundingClientRect().top);
      };
      scroller.addEventListener('scroll', look, { passive: true });
      const resized = new ResizeObserver(look);
      resized.observe(scroller);
      destroyed.onDestroy(() => {
        scroller.removeEventListener('scroll', look);
        resized.disconnect();
      });
    });
  }
}
