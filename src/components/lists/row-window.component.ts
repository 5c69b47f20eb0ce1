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
import { TEXT_SCALE } from '../../core/device/text-size';

/** Extra rows above and below the screen, so that fast scrolling shows no gaps. */
const SPARE = 12;
/** Rows are added and removed in groups of this size. Larger groups would make scrolling jerky. */
const STEP = 4;
const INITIAL_ROWS = 3 * SPARE;

/** A long list of rows of the same height. Only rows near the screen are in the document. */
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
  // Scoped styles don't apply to a template from another component.
  encapsulation: ViewEncapsulation.None,
  host: {
    '[style.--row-height.px]': 'rowHeight()',
    '[style.height.px]': 'rows().length * rowHeight()',
    '[style.padding-top.px]': 'from() * rowHeight()',
  },
})
export class RowWindow<T> {
  readonly rows = input.required<readonly T[]>();
  /** Height of a row at normal text size, in pixels. */
  readonly height = input.required<number>();
  readonly template = input.required<TemplateRef<{ $implicit: T }>>();

  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  /** Pixels from the top of the rows to the top of the screen. Can be negative. */
  private readonly screenTop = signal(0);
  /** Pixels from the top of the rows to the bottom of the screen; undefined until the rows are rendered. */
  private readonly screenBottom = signal<number | undefined>(undefined);

  protected readonly rowHeight = computed(() => this.height() * TEXT_SCALE);

  /** Index of the first rendered row. Changes in steps, so that most scroll events render nothing. */
  protected readonly from = computed(() => {
    const first = Math.floor(this.screenTop() / this.rowHeight() / STEP) * STEP - SPARE;
    return Math.max(0, Math.min(first, this.rows().length));
  });
  private readonly to = computed(() => {
    const bottom = this.screenBottom();
    return bottom === undefined ? INITIAL_ROWS : Math.ceil(bottom / this.rowHeight() / STEP) * STEP + SPARE;
  });
  protected readonly shown = computed(() => this.rows().slice(this.from(), Math.max(this.from(), this.to())));

  constructor() {
    const destroyed = inject(DestroyRef);
    afterNextRender(async () => {
      const scroller = await this.host.closest('ion-content')?.getScrollElement();
      if (!scroller || destroyed.destroyed) return;
      const measure = () => {
        const top = scroller.getBoundingClientRect().top - this.host.getBoundingClientRect().top;
        this.screenTop.set(top);
        this.screenBottom.set(top + scroller.clientHeight);
      };
      scroller.addEventListener('scroll', measure, { passive: true });
      const resized = new ResizeObserver(measure);
      resized.observe(scroller);
      destroyed.onDestroy(() => {
        scroller.removeEventListener('scroll', measure);
        resized.disconnect();
      });
    });
  }
}
