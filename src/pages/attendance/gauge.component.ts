/*
 * Draws a value's share of its total as a coloured arc over a full pale ring, with the number in
 * the middle. Both the drawing and the number are hidden from screen readers, which get the
 * sentence in `text` instead.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';

/** A ring chart that shows a value as a share of its total. */
@Component({
  selector: 'app-gauge',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <svg viewBox="0 0 100 100" aria-hidden="true">
      <circle cx="50" cy="50" r="44" stroke="#d5e6fa" />
      @if (share()) {
        <circle
          cx="50"
          cy="50"
          r="44"
          pathLength="1"
          [attr.stroke]="colour()"
          [attr.stroke-dasharray]="share() + ' 1'"
        />
      }
    </svg>
    <span aria-hidden="true">
      <b>{{ value() }}</b>
      {{ unit() }}
    </span>
  `,
  styles: `
    :host {
      position: relative;
      display: grid;
      place-items: center;
      width: 112px;
      height: 112px;
    }
    svg {
      position: absolute;
      inset: 0;
      transform: rotate(-90deg);
    }
    circle {
      fill: none;
      stroke-width: 10;
    }
    b {
      font-size: 24px;
    }
  `,
  host: { role: 'img', '[attr.aria-label]': 'text()' },
})
export class Gauge {
  readonly value = input.required<number>();
  readonly total = input.required<number>();
  readonly unit = input('');
  readonly colour = input.required<string>();

  /**
   * A total of 0 is replaced by 1, so 0 of 0 gives 0 instead of NaN and no arc is drawn. For 5 of
   * 20 the share is 0.25, and since `pathLength` is 1, the dash covers a quarter of the ring.
   */
  protected readonly share = computed(() => this.value() / (this.total() || 1));
  protected readonly text = computed(() => `${this.value()}${this.unit()}，共${this.total()}${this.unit()}`);
}
