/*
 * Lists the monthly work reports, optionally for a single year, and leads to the pages that show
 * or add one. The `year` signal is the key of the paged list, whose requests all go through
 * `load`; that method also fetches the school's name for the heading. Refused requests are
 * repeated in two places: the effect in the constructor asks again while the list is empty, and
 * `load` itself repeats later pages. Both wait the same time between attempts and hold back while
 * the page isn't shown.
 */
import { ChangeDetectionStrategy, Component, effect, inject, signal } from '@angular/core';
import { IonFooter } from '@ionic/angular/ion-footer';
import { ListContent } from '../../components/lists/list-content.component';
import { pagedList } from '../../components/lists/paged-list';
import { PageHeader } from '../../components/page/page-header.component';
import { MonthReportRow, monthReportHeight } from '../../components/rows/month-report-row.component';
import { UtilService } from '../../core/dialogs/util.service';
import { preloadPages } from '../../core/navigation/load-ahead';
import { NavService } from '../../core/navigation/nav.service';
import { Page } from '../../core/navigation/page';
import type { PagedRows, Reply } from '../../core/requests/api.service';
import { Turns } from '../../core/requests/turns';
import { formatTime } from '../../core/texts/days';
import { RowOf } from '../../directives/row-of.directive';
import { PoliceReportService, type WorkReport } from './police-report.service';

const YEAR_CHOICES = 10;
const RETRY_DELAY_MS = 2000;

@Component({
  selector: 'app-police-report-list-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonFooter, ListContent, MonthReportRow, PageHeader, RowOf],
  template: `
    <ion-header [heading]="(schoolName() ?? '') + '工作月报'">
      <button class="link" (click)="util.presentToast('暂停导出')">导出</button>
      <button below class="row unfolds" aria-haspopup="true" (click)="pickYear()">
        <strong>{{ year() ?? thisYear }} 年</strong>
      </button>
    </ion-header>
    <ion-content list empty="没有数据" [rowHeight]="rowHeight">
      <ng-template [rowOf]="reports" let-report>
        <button
          [monthReport]="formatTime(report.reportDate, 'yyyy年MM月') + '工作月报'"
          [date]="formatTime(report.reportDate, 'yyyy.MM.dd')"
          (click)="open(report.id)"
        >
          填报人：{{ report.policeName }}
        </button>
      </ng-template>
    </ion-content>
    <ion-footer class="actions">
      <button class="main" (click)="add()">新增月报</button>
    </ion-footer>
  `,
})
export class ReportListPage {
  private readonly nav = inject(NavService);
  private readonly page = inject(Page);
  private readonly service = inject(PoliceReportService);
  protected readonly util = inject(UtilService);

  /**
   * Read once when the page is created. It is a string so that it compares directly with the
   * values offered in `pickYear`.
   */
  protected readonly thisYear = `${new Date().getFullYear()}`;
  /** The chosen year. Without one, the list contains all years. */
  protected readonly year = signal<string | undefined>(undefined);
  protected readonly schoolName = signal<string | undefined>(undefined);
  /**
   * Lets a waiting `load` find out that a later call has started, so that it stops repeating its
   * own request.
   */
  private readonly turns = new Turns();
  protected readonly reports = pagedList(this.year, (year, page) => this.load(year, page));
  protected readonly formatTime = formatTime;
  protected readonly rowHeight = monthReportHeight;

  constructor() {
    preloadPages(() => ['PoliceWorkingDetailPage', 'PoliceWorkingAddPage']);
    // Retries a refused first page: the services for work reports may refuse requests for a while. After a refused
    // reload, the list still has its rows.
    effect((onCleanup) => {
      // The timer needs all three conditions: a refusal, no rows and a visible page. When one of
      // them changes, the effect runs again and its cleanup stops the old timer first, so two
      // timers never run side by side.
      if (!this.reports.refusalCode() || this.reports.rows().length || !this.page.shown()) return;
      const again = setInterval(() => void this.reports.next(), RETRY_DELAY_MS);
      onCleanup(() => clearInterval(again));
    });
  }

  /** Also loads the school's name if missing. Silently repeats the request if a later page is refused. */
  private async load(year: string | undefined, page: number): Promise<Reply<PagedRows<WorkReport> | null>> {
    // Taken before the first `await`, so that the turns follow the order of the calls and not that
    // of the replies.
    const isNewest = this.turns.next();
    // A failed name ends the load with that failure. The name then stays undefined, and the next
    // attempt asks for it again before any rows.
    if (this.schoolName() === undefined) {
      const name = await this.service.schoolName();
      if (!name.ok) return name;
      this.schoolName.set(name.data);
    }
    let reply = await this.service.page(page, year);
    // Page 0 is returned even if refused, because the effect in the constructor takes care of it.
    // The loop ends on success, on a failure other than a refusal, after a newer load or once the
    // page is closed.
    while (page && !reply.ok && reply.refused && isNewest() && this.page.isOpen()) {
      await new Promise((resolve) => setTimeout(resolve, RETRY_DELAY_MS));
      // While another page covers this one, no request is sent. The refused reply stays in place,
      // so the loop keeps waiting until the page is shown again.
      if (isNewest() && this.page.shown()) reply = await this.service.page(page, year);
    }
    return reply;
  }

  protected async pickYear(): Promise<void> {
    const shown = this.year() ?? this.thisYear;
    // Counts back from the current year: in 2026, the choices run from 2026 to 2017.
    const years = Array.from({ length: YEAR_CHOICES }, (_, ago) => `${Number(this.thisYear) - ago}`);
    const choices = years.map((value) => ({ text: `${value} 年`, value, chosen: value === shown }));
    // Without a choice, the year is set to its present value. A signal ignores an equal value, so
    // the list isn't loaded again.
    this.year.set((await this.util.choose('', choices)) ?? this.year());
  }

  protected open(id: string): void {
    void this.nav.push('PoliceWorkingDetailPage', { id });
  }

  protected add(): void {
    void this.nav.push('PoliceWorkingAddPage');
  }
}
