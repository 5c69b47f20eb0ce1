import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { WHOLE, percent, type Share } from './shares';

/* In SVG units, about as large as CSS pixels. */
const WIDTH = 360;
const HEIGHT = 200;
const OUTER_RADIUS = 75;
const INNER_RADIUS = 45;
const LINE_HEIGHT = 18;
/** Horizontal distance between the centre and the labels. */
const TEXT_DISTANCE = 90;

interface Label {
  text: string;
  isRight: boolean;
  /** Point on the ring where the line to the text starts. */
  lineStart: readonly [x: number, y: number];
  textY: number;
}

/** `basisPoints` run clockwise from the top: 2500 is on the right. */
function point(basisPoints: number, radius: number): [x: number, y: number] {
  const angle = (basisPoints / WHOLE) * 2 * Math.PI;
  return [WIDTH / 2 + radius * Math.sin(angle), HEIGHT / 2 - radius * Math.cos(angle)];
}

/** Keeps the labels of one side apart and inside the chart. */
function spreadLabels(labels: Label[]): Label[] {
  const sorted = labels.toSorted((a, b) => a.textY - b.textY);
  let free = LINE_HEIGHT / 2;
  for (const label of sorted) {
    label.textY = Math.max(label.textY, free);
    free = label.textY + LINE_HEIGHT;
  }
  free = HEIGHT - LINE_HEIGHT / 2;
  for (const label of sorted.toReversed()) {
    label.textY = Math.min(label.textY, free);
    free = label.textY - LINE_HEIGHT;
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
        <text [attr.x]="textX(label)" [attr.y]="label.textY + 4" [attr.text-anchor]="label.isRight ? 'start' : 'end'">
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

  protected readonly slices = computed(() => {
    let end = 0;
    const placed = this.shares().map((share) => ({ ...share, start: end, end: (end += share.basisPoints) }));
    return placed.filter(({ basisPoints }) => basisPoints > 0);
  });
  protected readonly labels = computed(() => {
    const labels = this.slices().map(({ item, basisPoints, start, end }): Label => {
      const lineStart = point((start + end) / 2, OUTER_RADIUS);
      return { text: `${item}: ${percent(basisPoints)}`, isRight: start + end < WHOLE, lineStart, textY: lineStart[1] };
    });
    return [true, false].flatMap((side) => spreadLabels(labels.filter(({ isRight }) => isRight === side)));
  });
  protected readonly summary = computed(() =>
    this.shares()
      .map(({ item, basisPoints }) => `${item} ${percent(basisPoints)}`)
      .join('，'),
  );

  /** Builds each curved edge from two arcs, because one arc can't form a full circle. */
  protected outline(start: number, end: number): string {
    const arcs = (radius: number, clockwise: 0 | 1, to: number) =>
      [(start + end) / 2, to].map((place) => `A${radius} ${radius} 0 0 ${clockwise} ${point(place, radius)}`).join(' ');
    const outer = arcs(OUTER_RADIUS, 1, end);
    const inner = arcs(INNER_RADIUS, 0, start);
    return `M${point(start, OUTER_RADIUS)} ${outer} L${point(end, INNER_RADIUS)} ${inner} Z`;
  }

  protected textX({ isRight }: Label, distance = TEXT_DISTANCE): number {
    return WIDTH / 2 + (isRight ? distance : -distance);
  }

  protected lineOf(label: Label): string {
    return `M${label.lineStart} L${this.textX(label, TEXT_DISTANCE - 4)},${label.textY}`;
  }
}
