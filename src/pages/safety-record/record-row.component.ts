/*
 * Draws one record as a row of fixed height, for both the school's list and the user's own list.
 * The kind decides which field is the title and whether an extra line stands above it; the record
 * supplies the date, state and pictures. An extra line takes the room of the title's second line,
 * so the title is then cut to one line and may start shortly before the match.
 */
import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import { ColouredText, colourWord } from '../../components/records/coloured-text.component';
import { ReportRow, reportRowHeight } from '../../components/rows/report-row.component';
import { mToMs } from '../../core/texts/times';
import { FILES, type SafetyKind } from './safety-kind';
import type { SafetyRecord } from './safety-record.service';
import { dayOf, stateOf } from './states';

/**
 * The list pages pass this to their scrolling content, so changes to the row's layout must keep
 * its real height equal to it.
 */
export const ROW_HEIGHT = reportRowHeight(false);

/** Cuts the start of a text, so that its first line shows the first match. */
function fromFirstMatch(text = '', searchText: string): string {
  // Keeps four characters before the match. A match at index 10 gives 6, so the text starts with
  // "…" and its seventh character. A match at index 5 gives 1, and the text stays whole, as
  // cutting one character to add "…" would gain nothing. Without a match the result is -5, which
  // also keeps the text whole.
  const start = text.indexOf(searchText) - 4;
  return start > 1 ? `…${text.slice(start)}` : text;
}

/** Always `ROW_HEIGHT` high. */
@Component({
  selector: 'app-safety-row',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ColouredText, DatePipe, ReportRow],
  template: `
    @let one = record();
    @let extraLine = kind().extraLine;
    <app-report-row [heading]="heading()" [images]="images()" (opened)="opened.emit()">
      @if (extraLine) {
        <span class="cut">{{ extraLine(one) }}</span>
      }
      <app-coloured-text class="title" [class.cut]="extraLine" [pieces]="title()" />
      <span class="foot">
        <span class="tag" [class]="state()?.colour">{{ state()?.label }}</span>
        <time class="cut">{{ ms(one.createTime) | date: timeFormat() }}</time>
      </span>
    </app-report-row>
  `,
  styles: `
    app-report-row {
      flex: 1;
      min-width: 0;
    }
    .title {
      color: var(--text);
      font-size: 15px;
    }
    .title:not(.cut) {
      display: -webkit-box;
      height: 2lh;
      overflow: hidden;
      -webkit-box-orient: vertical;
      -webkit-line-clamp: 2;
    }
    .foot {
      display: flex;
      align-items: end;
      justify-content: space-between;
      gap: 8px;
      padding-top: 4px;
    }
    .tag {
      padding-block: 0;
      line-height: 19px;
    }
  `,
  host: { style: 'display: contents' },
})
export class SafetyRow {
  readonly kind = input.required<SafetyKind>();
  readonly record = input.required<SafetyRecord>();
  /** Highlighted in the title. */
  readonly searchText = input.required<string>();
  /**
   * The default applies in the user's own list; the school's list passes the format of the kind.
   */
  readonly timeFormat = input('yyyy-MM-dd HH:mm:ss');
  readonly opened = output();

  /**
   * `DatePipe` reads numbers as milliseconds, but records hold seconds.
   */
  protected readonly ms = mToMs;
  /**
   * Only a title limited to one line loses its start; on two lines the full text is used.
   */
  protected readonly title = computed(() => {
    const { titleKey, extraLine } = this.kind();
    const searchText = this.searchText();
    const text = this.record()[titleKey];
    return colourWord(extraLine ? fromFirstMatch(text, searchText) : text, searchText, 'blue');
  });
  /**
   * Undefined for a state that `STATES` doesn't list; the tag is then empty.
   */
  protected readonly state = computed(() => stateOf(this.record()));
  protected readonly heading = computed(() => `${dayOf(this.record())} ${this.kind().texts.record}`);
  /**
   * Reads the attachments through the same field definition that the form uses.
   */
  protected readonly images = computed(() => FILES.start({ record: this.record() }).map(({ fileUrl }) => fileUrl));
}
