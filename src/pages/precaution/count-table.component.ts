/*
 * Renders a heading row and then one line per name, with a cell for each column. The rows are cut
 * into stretches, and each stretch sits in an `app-when-near` with a stated height, so a long
 * table need not be rendered at once; only the first stretch asks to be rendered immediately. Taps
 * change nothing here: they leave through the two outputs, which hand the parent its own row
 * object back.
 */
import { ChangeDetectionStrategy, Component, booleanAttribute, computed, input, output } from '@angular/core';
import { WhenNear, stretchesOf } from '../../components/lists/when-near.component';
import { ColouredText, colourWord } from '../../components/records/coloured-text.component';
import type { Counts } from './things';
import type { Column } from './things-branches';

/**
 * The least a row must have. `CountTable` is generic over it, so a parent that passes richer rows
 * gets their full type back from `opened` and `countOpened`.
 */
interface Counted {
  name: string;
  counts: Counts;
}

/** A table of names with their counts. `openRows` and `openCounts` let the user tap rows, or counts above 0. */
@Component({
  selector: 'app-count-table',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ColouredText, WhenNear],
  template: `
    <div class="row soft small" [class.opens]="openRows()">
      <span class="grow">{{ heading() }}</span>
      @for (column of columns(); track column.key) {
        <span class="count">{{ column.label }}</span>
      }
    </div>
    @for (stretch of stretches(); track stretch) {
      <app-when-near [height]="52 * stretch.length" [renderNow]="$first">
        <ng-template>
          @for (row of stretch; track row) {
            <div class="row" [class.opens]="openRows()">
              @if (openRows()) {
                <button class="grow" (click)="opened.emit(row)">{{ row.name }}</button>
              } @else {
                <app-coloured-text class="grow" [pieces]="marked(row.name, highlight(), 'blue')" />
              }
              @for (column of columns(); track column.key) {
                @let count = row.counts[column.key];
                @if (count && openCounts()) {
                  <button
                    class="count"
                    [class]="column.colour"
                    [attr.aria-label]="column.label + count"
                    (click)="countOpened.emit({ row, column })"
                  >
                    {{ count }}
                  </button>
                } @else {
                  <span class="count" [class]="count ? column.colour : 'soft'">{{ count }}</span>
                }
              }
            </div>
          }
        </ng-template>
      </app-when-near>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    .row {
      position: relative;
      gap: 4px;
      padding-block: 4px;
      border-top: 1px solid var(--line);
      overflow-wrap: anywhere;
    }
    .row.small {
      min-height: 36px;
    }
    .small.opens::after {
      visibility: hidden;
    }
    .grow {
      padding: 0;
      text-align: start;
    }
    /* Extends the button over the whole row. */
    button.grow::after {
      content: '';
      position: absolute;
      inset: 0;
    }
    .count {
      flex: none;
      width: 52px;
      padding: 0;
      text-align: center;
    }
    button.count {
      font-weight: 600;
    }
    .blue {
      color: var(--blue);
    }
    button.blue {
      background: var(--blue-soft);
    }
    .red {
      color: var(--red);
    }
    button.red {
      background: var(--red-soft);
    }
    .orange {
      color: var(--orange);
    }
    button.orange {
      background: var(--orange-soft);
    }
  `,
})
export class CountTable<T extends Counted> {
  readonly heading = input.required<string>();
  /**
   * `key` both tracks a column and looks up its number in `row.counts`, so keys must differ within
   * one table.
   */
  readonly columns = input.required<readonly Column[]>();
  readonly rows = input.required<readonly T[]>();
  /** A search text to highlight in the names. Ignored with `openRows`. */
  readonly highlight = input('');
  /**
   * The name becomes a button whose `::after` is stretched over the row, which is why `.row` must
   * stay `position: relative`. The transform makes the bare attribute `openRows` count as true.
   */
  readonly openRows = input(false, { transform: booleanAttribute });
  /**
   * A count of 0 stays a plain, soft-coloured cell even when this is set, because the template
   * tests the count itself first.
   */
  readonly openCounts = input(false, { transform: booleanAttribute });
  readonly opened = output<T>();
  readonly countOpened = output<{ row: T; column: Column }>();
  /**
   * The template tracks stretches and rows by identity, and the computed value keeps the same
   * stretches until `rows` changes. A stretch of 12 rows gets a height of 52 * 12 = 624, so that
   * factor has to follow any change to the row height in the styles.
   */
  protected readonly stretches = computed(() => stretchesOf(this.rows(), 12));
  protected readonly marked = colourWord;
}
