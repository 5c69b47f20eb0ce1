import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { ReportRow } from '../../components/report-row.component';
import { StatePipe } from '../../pipes/state.pipe';
import type { SchoolRecord } from './record.service';

const COLOURS: Record<string, string> = { CREATED: 'orange', RESOLVED: 'orange', COMPLETED: 'green', CANCELED: 'grey' };

/** In pixels, with the distance to the row above; one that names the school has a line more. */
export const rowHeight = (school: boolean) => (school ? 149 : 128);

/** One record in a list. All rows of a list have the same height. */
@Component({
  selector: 'app-record-row',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DatePipe, ReportRow, StatePipe],
  template: `
    <app-report-row
      [images]="record().images"
      [heading]="record().description"
      [state]="state() ?? (record().state | state)"
      [colour]="colours[record().state] ?? ''"
      [cancellable]="cancellable()"
      (opened)="opened.emit()"
      (cancelled)="cancelled.emit()"
    >
      <span class="cut">上报人：{{ record().creator?.name ?? '游客' }}</span>
      @if (school()) {
        <span class="cut">学校：{{ record().school?.name }}</span>
      }
      <span class="cut">区域：{{ record().area?.name }}</span>
      <time>{{ record().createTime | date: 'yyyy-MM-dd HH:mm' }}</time>
    </app-report-row>
  `,
  styles: `
    :host {
      display: block;
    }
    app-report-row {
      height: 100%;
    }
  `,
  host: { '[style.height.px]': 'rowHeight(school())' },
})
export class RecordRow {
  readonly record = input.required<SchoolRecord>();
  /** Names the school, for lists from several. */
  readonly school = input(false);
  /** In place of the usual word for its state. */
  readonly state = input<string>();
  readonly cancellable = input(false);
  readonly opened = output();
  readonly cancelled = output();

  protected readonly colours = COLOURS;
  protected readonly rowHeight = rowHeight;
}
