/*
 * Draws one line per series in an SVG with a fixed coordinate system that scales to the width
 * available. The highest value determines the grid step, and `y` uses that step for lines, points
 * and grid alike, so they share one scale. `x` does the same horizontally through `labelDistance`.
 * Transparent rectangles drawn last lie over the chart and catch the taps that set
 * `selectedIndex`, which moves the dashed line and picks the values in the legend.
 */
import { ChangeDetectionStrategy, Component, computed, input, linkedSignal } from '@angular/core';

export interface Series {
  /**
   * Also the tracking key in the template, so it should be unique within a chart.
   */
  name: string;
  colour: string;
  /** One value for each label on the horizontal axis. */
  values: readonly number[];
}

/* Sizes in SVG units. On a phone, a unit is about one CSS pixel. */
const WIDTH = 340;
const HEIGHT = 380;
const LEFT = 40;
/** Room for half a label at both ends of the horizontal axis. */
const END_SPACE = 24;
const TOP = 16;
const BOTTOM = 32;
const GRID_STEPS = 4;

/** Returns the smallest round step with which the grid lines reach the highest value. */
function stepFor(highest: number): number {
  // The power of ten at or below a quarter of the highest value. For 130 that quarter is 32.5, so
  // the power is 10. The lower bound of 1 keeps steps whole and avoids the logarithm of zero.
  const power = 10 ** Math.floor(Math.log10(Math.max(highest / GRID_STEPS, 1)));
  // For 130 the steps 10 and 20 reach just 40 and 80, so 50 is taken and the grid ends at 200.
  return [1, 2, 5, 10].map((factor) => factor * power).find((step) => step * GRID_STEPS >= highest) ?? 1;
}

/** A tap on a label, or anywhere above it, shows its values. */
@Component({
  selector: 'app-line-chart',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <svg [attr.viewBox]="box" role="img" [attr.aria-label]="summary()">
      @for (line of gridLines(); track line.value) {
        <line class="grid" [attr.x1]="left" [attr.x2]="right" [attr.y1]="line.y" [attr.y2]="line.y" />
        <text text-anchor="end" [attr.x]="left - 8" [attr.y]="line.y + 4">{{ line.value }}</text>
      }
      @for (label of labels(); track label) {
        <text text-anchor="middle" [attr.x]="x($index)" [attr.y]="bottom + 22">{{ label }}</text>
      }
      @if (selectedIndex() !== undefined) {
        <line
          class="selected"
          [attr.x1]="x(selectedIndex()!)"
          [attr.x2]="x(selectedIndex()!)"
          [attr.y1]="top"
          [attr.y2]="bottom"
        />
      }
      @for (one of series(); track one.name) {
        <polyline [attr.points]="points(one)" [attr.stroke]="one.colour" />
        @for (value of one.values; track $index) {
          <circle r="4" [attr.cx]="x($index)" [attr.cy]="y(value)" [attr.fill]="one.colour" />
        }
      }
      @for (label of labels(); track label) {
        <rect
          [attr.x]="x($index) - labelDistance() / 2"
          [attr.width]="labelDistance()"
          height="100%"
          (click)="selectedIndex.set($index)"
        />
      }
    </svg>
    <p>
      @for (one of series(); track one.name) {
        <span>
          <i [style.background]="one.colour"></i>
          {{ one.name }}
          @if (selectedIndex() !== undefined) {
            <strong>{{ one.values[selectedIndex()!] }}</strong>
          }
        </span>
      }
    </p>
  `,
  styles: `
    :host {
      display: block;
    }
    svg {
      display: block;
      width: 100%;
      max-height: 480px;
    }
    text {
      fill: var(--text-soft);
      font-size: 12px;
    }
    .grid {
      stroke: var(--line);
    }
    .selected {
      stroke: var(--text-soft);
      stroke-dasharray: 4;
    }
    polyline {
      fill: none;
      stroke-width: 2;
    }
    rect {
      fill: transparent;
    }
    p {
      display: flex;
      justify-content: center;
      gap: 24px;
    }
    i {
      display: inline-block;
      width: 12px;
      height: 12px;
      border-radius: 50%;
    }
  `,
})
export class LineChart {
  readonly labels = input.required<readonly string[]>();
  readonly series = input.required<readonly Series[]>();

  protected readonly box = `0 0 ${WIDTH} ${HEIGHT}`;
  protected readonly left = LEFT;
  /**
   * Leaves 8 units free at the right edge of the drawing.
   */
  protected readonly right = WIDTH - 8;
  protected readonly top = TOP;
  protected readonly bottom = HEIGHT - BOTTOM;

  /**
   * Starts at the last label and returns there when the labels change, so an old index can't point
   * past a shorter list. Without labels nothing is selected.
   */
  protected readonly selectedIndex = linkedSignal(() => (this.labels().length ? this.labels().length - 1 : undefined));
  /**
   * Four labels have three gaps: (340 - 40 - 48) / 3 = 84 units. The lower bound of 1 prevents a
   * division by zero for a single label.
   */
  protected readonly labelDistance = computed(
    () => (WIDTH - LEFT - 2 * END_SPACE) / Math.max(this.labels().length - 1, 1),
  );
  /**
   * The leading 0 gives a result even without values, where `Math.max` would return -Infinity.
   */
  private readonly step = computed(() => stepFor(Math.max(0, ...this.series().flatMap(({ values }) => values))));
  /**
   * One line more than there are steps, because the zero line counts too.
   */
  protected readonly gridLines = computed(() =>
    Array.from({ length: GRID_STEPS + 1 }, (_, index) => ({
      value: index * this.step(),
      y: this.y(index * this.step()),
    })),
  );
  /**
   * Spoken replacement for the drawing: the label, then the name and value of each series, joined
   * by commas when the array becomes text.
   */
  protected readonly summary = computed(() =>
    this.labels()
      .map((label, index) => `${label} ${this.series().map(({ name, values }) => `${name}${values[index]}`)}`)
      .join('；'),
  );

  protected x(index: number): number {
    return LEFT + END_SPACE + index * this.labelDistance();
  }

  /**
   * SVG coordinates grow downwards, hence the subtraction. With a step of 50, 0 lies at 348, 100
   * at 182 and 200 at 16.
   */
  protected y(value: number): number {
    return this.bottom - (value / (GRID_STEPS * this.step())) * (this.bottom - TOP);
  }

  protected points({ values }: Series): string {
    return values.map((value, index) => `${this.x(index)},${this.y(value)}`).join(' ');
  }
}
