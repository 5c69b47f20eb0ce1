/*
 * Maps one report onto `app-report-row`: the inputs decide what is shown, and the row's clicks
 * leave again as `opened` and `revoked`. The component changes nothing itself, so the list that
 * contains it must open or revoke the report. Missing images or descriptions become empty strings,
 * and an empty `updateBy` or `regionName` gets a fixed text.
 */
import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import { ReportRow } from '../../components/rows/report-row.component';
import { mToMs } from '../../core/texts/times';
import { stateLabelOf, type BullyingReport } from './report';

/** A report in a list. The `rowHeight` of the list must be `reportRowHeight(showSchool)`. */
@Component({
  selector: 'app-bullying-row',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DatePipe, ReportRow],
  template: `
    <app-report-row
      [images]="report().images ?? ''"
      [heading]="report().description ?? ''"
      [state]="label()[0]"
      [colour]="label()[1]"
      [cancellable]="revocable()"
      (opened)="opened.emit()"
      (cancelled)="revoked.emit()"
    >
      <span class="cut">上报人：{{ report().updateBy || '游客' }}</span>
      @if (showSchool()) {
        <span class="cut">学校：{{ report().schoolName }}</span>
      }
      <span class="cut">区域：{{ report().regionName || '校内' }}</span>
      <time>{{ time() | date: 'yyyy/MM/dd HH:mm' }}</time>
    </app-report-row>
  `,
  host: { style: 'display: contents' },
})
export class BullyingRow {
  readonly report = input.required<BullyingReport>();
  /** Whether the user handles reports. Reporters see other labels for the states. */
  readonly forHandler = input(true);
  readonly showSchool = input(false);
  readonly revocable = input(false);
  readonly opened = output();
  readonly revoked = output();

  /**
   * A pair: the template takes the text from index 0 and the colour from index 1.
   */
  protected readonly label = computed(() => stateLabelOf(this.report(), this.forHandler()));
  /**
   * The date pipe reads numbers as milliseconds, so `createTime` goes through `mToMs` first.
   */
  protected readonly time = computed(() => mToMs(this.report().createTime));
}
