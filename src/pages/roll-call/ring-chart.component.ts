import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { percent, type Share } from './shares';

/* In SVG units, which are about as large as the pixels of a phone. */
const WIDTH = 360;
const HEIGHT = 200;
const OUTER = 75;
const INNER = 45;
const LINE_HEIGHT = 18;

interface Label {
  text: string;
  right: boolean;
  /** Point on the ring where the line to the text starts. */
  from: readonly [x: number, y: number];
  /** Vertical position of the text. */
  y: number;
}

/** Returns the point on a circle that is `share` of the way round, clockwise from the top. */
function point(share: number, radius: number): [x: number, y: number] {
  const angle = (share / 10_000) * 2 * Math.PI;
  return [WIDTH / 2 + radius * Math.sin(angle), HEIGHT / 2 - radius * Math.cos(angle)];
}

/** Moves the labels on one side apart, and keeps them inside the chart. */
function spreadLabels(labels: Label[]): Label[] {
  const sorted = labels.toSorted((a, b) => a.y - b.y);
  let free = LINE_HEIGHT / 2;
  for (const label of sorted) {
    label.y = Math.max(label.y, free);
    free = label.y + LINE_HEIGHT;
  }
  free = HEIGHT - LINE_HEIGHT / 2;
  for (const label of sorted.toReversed()) {
    label.y = Math.min(label.y, free);
    free = label.y - LINE_HEIGHT;
  }
  return sorted;
}

@Component({
  selector: 'app-ring-chart',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <svg [attr.viewBox]="box" role="img" [attr.aria-label]="summary()">
      @for (slice of slices(); track slice.item) {
        <path
          stroke="#fff"
          paint-order="stroke"
          [attr.fill]="slice.colour"
          [attr.d]="outline(slice.start, slice.end)"
        />
      }
      @for (label of labels(); track label.text) {
        <path class="line" [attr.d]="lineOf(label)" />
        <text
          [attr.x]="middle + (label.right ? 90 : -90)"
          [attr.y]="label.y + 4"
          [attr.text-anchor]="label.right ? 'start' : 'end'"
        >
          {{ label.text }}
        </text>
      }
    </svg>
  `,
  styles: `
    svg {
      display: block;
      width: calc(100% + 2 * var(--edge));
      height: 200px;
      margin-inline: calc(-1 * var(--edge));
    }
    text {
      fill: var(--text);
      font-size: 12px;
    }
    .line {
      fill: none;
      stroke: var(--text-soft);
    }
  `,
})
export class RingChart {
  readonly shares = input.required<readonly Share[]>();

  protected readonly box = `0 0 ${WIDTH} ${HEIGHT}`;
  protected readonly middle = WIDTH / 2;

  protected readonly slices = computed(() => {
    let end = 0;
    const placed = this.shares().map((share) => ({ ...share, start: end, end: (end += share.share) }));
    return placed.filter(({ share }) => share > 0);
  });
  protected readonly labels = computed(() => {
    const labels = this.slices().map(({ item, share, start, end }): Label => {
      const from = point((start + end) / 2, OUTER);
      return { text: `${item}: ${percent(share)}`, right: start + end < 10_000, from, y: from[1] };
    });
    return [true, false].flatMap((side) => spreadLabels(labels.filter(({ right }) => right === side)));
  });
  protected readonly summary = computed(() =>
    this.shares()
      .map(({ item, share }) => `${item} ${percent(share)}`)
      .join('，'),
  );

  /** Draws each edge as two arcs, since a single arc can't form a full circle. */
  protected outline(start: number, end: number): string {
    const arcs = (radius: number, turn: 0 | 1, to: number) =>
      [(start + end) / 2, to].map((share) => `A${radius} ${radius} 0 0 ${turn} ${point(share, radius)}`).join(' ');
    return `M${point(start, OUTER)} ${arcs(OUTER, 1, end)} L${point(end, INNER)} ${arcs(INNER, 0, start)} Z`;
  }

  protected lineOf({ from, right, y }: Label): string {
    return `M${from} L${WIDTH / 2 + (right ? 86 : -86)},${y}`;
  }
}
