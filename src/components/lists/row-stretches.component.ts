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

/** More rows would render slowly. Fewer would need many placeholders. */
const ROWS_PER_STRETCH = 16;

/**
 * A long list of rows of any height. Far from the screen, whole stretches of rows are replaced by an empty space of
 * about the same height.
 */
@Component({
  selector: 'app-row-stretches',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [NgTemplateOutlet, WhenNear],
  template: `
    @for (stretch of stretches(); track $index) {
      <app-when-near
        removeWhenFar
        [renderNow]="$first"
        [height]="stretch.length * height()"
        [alwaysRender]="stretch.some(alwaysRender())"
      >
        <ng-template let-near>
          @for (row of stretch; track row) {
            @if (near || alwaysRender()(row)) {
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
  // Scoped styles don't apply to a template from another component.
  encapsulation: ViewEncapsulation.None,
})
export class RowStretches<T> {
  readonly rows = input.required<readonly T[]>();
  /** Approximate height of a row, in pixels. */
  readonly height = input.required<number>();
  readonly template = input.required<TemplateRef<{ $implicit: T }>>();
  readonly alwaysRender = input<(row: T) => boolean>(() => false);
  protected readonly stretches = computed(() => stretchesOf(this.rows(), ROWS_PER_STRETCH));
}
