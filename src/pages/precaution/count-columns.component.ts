import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import type { Counts } from './things';
import type { Branch, Column } from './things-branches';

/** Counts in large digits. Shows "-" until they are loaded, because 0 would look like a real count. */
@Component({
  selector: 'app-count-columns',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @for (column of columns(); track column.key) {
      @let count = counts()?.[column.key];
      @let colour = count ? column.colour : '';
      @if (count && lists()[column.key]) {
        <button [class]="colour" (click)="opened.emit(column)">
          <strong>{{ count }}</strong>
          <span class="small opens">{{ column.label }}</span>
        </button>
      } @else {
        <span [class]="colour">
          <strong>{{ count ?? '-' }}{{ column.key === 'rate' && count !== undefined ? '%' : '' }}</strong>
          <span class="small">{{ column.label }}</span>
        </span>
      }
    }
  `,
  styles: `
    :host {
      display: flex;
      padding: 0 8px;
    }
    :host > * {
      display: grid;
      flex: 1;
      justify-items: center;
      padding: 4px 0;
      line-height: 1.35;
    }
    strong {
      font-size: 22px;
    }
    .opens::after {
      content: '\\203a' / '';
      padding-inline-start: 4px;
    }
    .red {
      color: var(--red);
    }
    .orange {
      color: var(--orange);
    }
  `,
})
export class CountColumns {
  readonly columns = input.required<readonly Column[]>();
  readonly counts = input<Counts>();
  /** Titles of the lists that the counts open. A count without a title can't be tapped. */
  readonly lists = input<Branch['lists']>({});
  readonly opened = output<Column>();
}
