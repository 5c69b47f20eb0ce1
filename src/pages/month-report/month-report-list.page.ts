/*
 * Lists the filed monthly reports page by page and leads to the details of a report or to the form
 * for a new one. Two separate permissions control it: one decides whether reports are requested at
 * all, the other whether the button for a new report appears. The page registers for changes to
 * monthly reports, so the list is loaded again after one is submitted.
 */
import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { IonFooter } from '@ionic/angular/ion-footer';
import { ListContent } from '../../components/lists/list-content.component';
import { pagedList } from '../../components/lists/paged-list';
import { closeWhenRefused } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { MonthReportRow, monthReportHeight } from '../../components/rows/month-report-row.component';
import { preloadPages } from '../../core/navigation/load-ahead';
import { NavService } from '../../core/navigation/nav.service';
import { ProfileService } from '../../core/profile.service';
import type { PageResult, Reply } from '../../core/requests/api.service';
import { whenChanged } from '../../core/requests/record-changes';
import { formatTime } from '../../core/texts/days';
import { mToMs } from '../../core/texts/times';
import { RowOf } from '../../directives/row-of.directive';
import { MONTH_REPORT, MonthReportService, type FiledReport } from './month-report.service';

@Component({
  selector: 'app-month-report-list-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DatePipe, IonFooter, ListContent, MonthReportRow, PageHeader, RowOf],
  template: `
    <ion-header heading="安全月报" />
    <ion-content list empty="没有数据" [rowHeight]="rowHeight">
      <ng-template [rowOf]="reports" let-report>
        <button
          [monthReport]="formatTime(report.reportDate, 'yyyy年MM月') + '校园安全月报'"
          [date]="mToMs(report.createTime) | date: 'yyyy/MM/dd'"
          (click)="open(report.id)"
        >
          {{ report.author || '校园发布' }}
        </button>
      </ng-template>
    </ion-content>
    @if (mayCreate()) {
      <ion-footer class="actions">
        <button class="main" (click)="add()">创建月报</button>
      </ion-footer>
    }
  `,
})
export class MonthReportListPage {
  private readonly nav = inject(NavService);
  private readonly profile = inject(ProfileService);
  private readonly service = inject(MonthReportService);

  protected readonly mayCreate = computed(() => this.profile.checkPermission('sreport.report:create'));
  /**
   * The permission is the first function's result and reaches the loader as `allowed`. Without it,
   * the loader makes no request and answers ok with null, so the user doesn't get an error for a
   * list they may not read.
   */
  protected readonly reports = pagedList(
    () => this.profile.checkPermission('sreport.report:read'),
    async (allowed, page): Promise<Reply<PageResult<FiledReport> | null>> =>
      allowed ? this.service.page(page) : { ok: true, data: null },
    1,
  );
  protected readonly formatTime = formatTime;
  protected readonly mToMs = mToMs;
  /**
   * The list gets its row height from the row component's own module, so the two must change
   * together.
   */
  protected readonly rowHeight = monthReportHeight;

  constructor() {
    closeWhenRefused(this.reports);
    // Users who can't create reports get null in place of the form's name, so its code isn't
    // preloaded for them.
    preloadPages(() => ['MonthReportDetailPage', this.mayCreate() ? 'MonthReportAddPage' : null]);
    // The form names the same `MONTH_REPORT` in the `changes` of its submit action, which links a
    // successful save to this reload. If the two differed, a new report would be missing from the
    // list until it was next loaded.
    whenChanged(
      () => MONTH_REPORT,
      () => void this.reports.reload(),
    );
  }

  protected open(id: string): void {
    // Passes just the id, and the detail page requests the full report itself.
    void this.nav.push('MonthReportDetailPage', { id });
  }

  protected add(): void {
    void this.nav.push('MonthReportAddPage');
  }
}
