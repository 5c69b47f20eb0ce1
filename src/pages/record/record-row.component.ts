/*
 * Maps a school record to the generic report row: images, description, state and colour become its
 * inputs, and reporter, school, area and time its content. Opening and cancelling are only passed
 * on as events, so the parent decides what happens.
 */
import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { ReportRow } from '../../components/rows/report-row.component';
import { StatePipe } from '../../pipes/state.pipe';
import type { SchoolRecord } from './record.service';

/**
 * Keyed by the raw state, not by the label shown. The template falls back to an empty colour for
 * states that are missing here.
 */
const COLOURS: Record<string, string> = { CREATED: 'orange', RESOLVED: 'orange', COMPLETED: 'green', CANCELED: 'grey' };

/** The list's `rowHeight` must be `reportRowHeight(showSchool)`. */
@Component({
  selector: 'app-record-row',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DatePipe, ReportRow, StatePipe],
  template: `
    <app-report-row
      [images]="record().images"
      [heading]="record().description"
      [state]="stateLabel() ?? (record().state | state)"
      [colour]="colours[record().state] ?? ''"
      [cancellable]="cancellable()"
      (opened)="opened.emit()"
      (cancelled)="cancelled.emit()"
    >
      <span class="cut">上报人：{{ record().creator?.name ?? '游客' }}</span>
      @if (showSchool()) {
        <span class="cut">学校：{{ record().school?.name }}</span>
      }
      <span class="cut">区域：{{ record().area?.name }}</span>
      <time>{{ record().createTime | date: 'yyyy-MM-dd HH:mm' }}</time>
    </app-report-row>
  `,
  host: { style: 'display: contents' },
})
export class RecordRow {
  readonly record = input.required<SchoolRecord>();
  /**
   * Adds a line to the row, which is why the row height depends on it.
   */
  readonly showSchool = input(false);
  /** Default: the label from the `state` pipe. */
  readonly stateLabel = input<string>();
  readonly cancellable = input(false);
  readonly opened = output();
  readonly cancelled = output();

  /**
   * Templates reach only members of the class, so the constant needs this field.
   */
  protected readonly colours = COLOURS;
}
