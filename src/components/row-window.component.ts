import { NgTemplateOutlet } from '@angular/common';
import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  ElementRef,
  ViewEncapsulation,
  afterNextRender,
  computed,
  inject,
  input,
  signal,
  type TemplateRef,
} from '@angular/core';
import { TEXT_SIZE } from '../core/device/text-size';

/** Rows drawn above and below the screen, so that a quick finger meets no blank. */
const SPARE = 12;
/** Rows that come and go at once: few, so that no single frame has to draw many. */
const STEP = 4;

/** Rows of one height, of which only those on the screen are in the document. They grow with the phone's text. */
@Component({
  selector: 'app-row-window',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [NgTemplateOutlet],
  template: `
    @for (row of shown(); track row) {
      <ng-container *ngTemplateOutlet="template(); context: { $implicit: row }" />
    }
  `,
  styles: `
    app-row-window {
      display: block;
      box-sizing: border-box;
    }
    app-row-window > * {
      height: var(--row-height);
    }
  `,
  // The rows are drawn by somebody else's template.
  encapsulation: ViewEncapsulation.None,
  host: {
    '[style.--row-height.px]': 'rowHeight()',
    '[style.height.px]': 'rows().length * rowHeight()',
    '[style.padding-top.px]': 'from() * rowHeight()',
  },
})
export class RowWindow<T> {
  readonly rows = input.required<readonly T[]>();
  /** Of a row, in pixels, with text of the usual size. */
  readonly height = input.required<number>();
  readonly template = input.required<TemplateRef<{ $implicit: T }>>();
  /** How many are drawn at first, before it is known where the rows lie. */
  readonly first = input(3 * SPARE);

  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  /** The part of the rows that is on the screen, in pixels from their top; it may lie outside them. */
  private readonly top = signal(0);
  private readonly bottom = signal<number | undefined>(undefined);

  protected readonly rowHeight = computed(() => this.height() * TEXT_SIZE);

  /** Moves in steps, so that most scroll events change nothing. */
  protected readonly from = computed(() => {
    const first = Math.floor(this.top() / this.rowHeight() / STEP) * STEP - SPARE;
    return Math.max(0, Math.min(first, this.rows().length));
  });
  private readonly to = computed(() => {
    const bottom = this.bottom();
    return bottom === undefined ? this.first() : Math.ceil(bottom / this.rowHeight() / STEP) * STEP + SPARE;
  });
  protected readonly shown = computed(() => this.rows().slice(this.from(), Math.max(this.from(), this.to())));

  constructor() {
    const destroyed = inject(DestroyRef);
    afterNextRender(async () => {
      const scroller = await this.host.closest('ion-content')?.getScrollElement();
      if (!scroller || destroyed.destroyed) return;
      const look = () => {
        const top = scroller.getBoundingClientRect().top - this.host.getBoundingClientRect().top;
        this.top.set(top);
        this.bottom.set(top + scroller.clientHeight);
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
