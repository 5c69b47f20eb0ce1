import { NgTemplateOutlet } from '@angular/common';
import {
  ChangeDetectionStrategy,
  Component,
  ViewEncapsulation,
  computed,
  input,
  type TemplateRef,
} from '@angular/core';
import { WhenNear, stretchesOf } from './when-near.component';

/** Rows that come and go together: more of them take longer to draw, fewer leave more stretches to keep. */
const STRETCH = 16;

/**
 * Rows of any height, of which only those near the screen are in the document. Stretches keep their places, so that a
 * row which is changed or taken out leaves the others where they are.
 */
@Component({
  selector: 'app-row-stretches',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [NgTemplateOutlet, WhenNear],
  template: `
    @for (stretch of stretches(); track $index) {
      <app-when-near passing [now]="$first" [height]="stretch.length * height()" [holds]="stretch.some(stays())">
        <ng-template let-near>
          @for (row of stretch; track row) {
            @if (near || stays()(row)) {
              <ng-container *ngTemplateOutlet="template(); context: { $implicit: row }" />
            }
          }
        </ng-template>
      </app-when-near>
    }
  `,
  styles: `
    app-row-stretches {
      display: block;
    }
    .row + app-row-stretches > :first-child > :is(.row, .block):first-child,
    app-row-stretches > :not(:first-child) > :is(.row, .block):first-child {
      border-top: 1px solid var(--line);
    }
  `,
  // The rows are drawn by somebody else's template.
  encapsulation: ViewEncapsulation.None,
})
export class RowStretches<T> {
  readonly rows = input.required<readonly T[]>();
  /** About how high a row is, in pixels. */
  readonly height = input.required<number>();
  readonly template = input.required<TemplateRef<{ $implicit: T }>>();
  /** A row that stays in the document wherever it is. */
  readonly stays = input<(row: T) => boolean>(() => false);
  protected readonly stretches = computed(() => stretchesOf(this.rows(), STRETCH));
}
