/*
 * Draws one search result as a button with picture, name, lines of text and an optional tag and
 * end text. The content comes ready-made as a `Summary`, so the row knows nothing about
 * categories. A click is only reported through `opened`, and the parent decides what to open.
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { ColouredText } from '../../components/records/coloured-text.component';
import { Avatar } from '../../components/rows/avatar.component';
import { NamedPipe } from '../../pipes/named.pipe';
import type { Summary } from './category';

/**
 * The text is a grid of two columns, with the name at the left and `.end` at the right. With a
 * tag, `.end` covers two rows, so the first line has to stay in column 1. Unless `wraps` is set,
 * lines are cut with an ellipsis to keep the height predictable: a name of 24px and two lines of
 * 22px make 68px, which fits into a `rowHeight` of 94.
 */
@Component({
  selector: 'app-entry-row',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Avatar, ColouredText, NamedPipe],
  template: `
    @let result = summary();
    <button class="row opens" [class.wraps]="wraps()" (click)="opened.emit()">
      <app-avatar [src]="result.picture" />
      <span class="grow">
        <strong class="cut">{{ name() | named }}</strong>
        <span class="end soft small">
          @if (result.badge) {
            <span class="tag">{{ result.badge }}</span>
          }
          {{ result.end }}
        </span>
        @for (line of result.lines; track $index) {
          <span class="line soft">
            @if (isText(line)) {
              {{ line }}
            } @else {
              <app-coloured-text [pieces]="line" />
            }
          </span>
        }
      </span>
    </button>
  `,
  styles: `
    :host {
      display: block;
    }
    .row {
      height: 100%;
      padding-block: 0;
      border-bottom: 1px solid var(--line);
      background: var(--surface);
      line-height: 22px;
    }
    .wraps {
      padding-block: 10px;
    }
    app-avatar {
      font-size: 20px;
    }
    .grow {
      display: grid;
      grid-template-columns: minmax(0, 1fr) fit-content(50%);
      column-gap: 8px;
    }
    strong {
      font-size: 17px;
      line-height: 24px;
    }
    .line {
      grid-column: 1;
      font-size: 15px;
    }
    /* The last line uses both columns, so that a whole phone number fits on a small phone. */
    .line:last-child {
      grid-column: 1 / -1;
    }
    .row:not(.wraps) .line {
      overflow: hidden;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
    .end {
      display: grid;
      grid-row: 1 / span 2;
      grid-column: 2;
      align-content: start;
      justify-items: end;
      max-height: 2lh;
      overflow: hidden;
    }
    /* Without a tag, .end needs only one line, so the lines below use both columns. */
    .end:not(:has(.tag)) {
      grid-row: 1;
    }
    .end:not(:has(.tag)) ~ .line {
      grid-column: 1 / -1;
    }
    .tag {
      padding-block: 0;
    }
    .opens::after {
      margin-inline-start: 0;
    }
  `,
})
export class EntryRow {
  /**
   * Separate from `summary`, which has no name. It may be undefined, and the template passes it
   * through the `named` pipe.
   */
  readonly name = input<string>();
  /**
   * Lines are tracked by index in the template, so two equal lines in a summary do no harm.
   */
  readonly summary = input.required<Summary>();
  /** Whether long lines wrap and make the row higher. */
  readonly wraps = input(false);
  /**
   * Carries no value, so the parent has to know which entry the row stands for.
   */
  readonly opened = output();

  protected readonly isText = (line: Summary['lines'][number]): line is string => typeof line === 'string';
}
