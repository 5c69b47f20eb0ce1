import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { IonFooter } from '@ionic/angular/ion-footer';
import { addIcons } from 'ionicons';
import { documentText } from 'ionicons/icons';
import { Avatar } from '../../components/avatar.component';
import { ListContent } from '../../components/list-content.component';
import { closeWhenRefused } from '../../components/loaded';
import { PageHeader } from '../../components/page-header.component';
import { pagedList } from '../../components/paged-list';
import type { PageResult, Reply } from '../../core/api.service';
import { leadsTo } from '../../core/load-ahead';
import { NavService } from '../../core/nav.service';
import { ProfileService } from '../../core/profile.service';
import { whenSent } from '../../core/sent';
import { fixDate, mToMs } from '../../core/times';
import { RowOf } from '../../directives/row-of.directive';
import { MonthReportService, type FiledReport } from './month-report.service';

addIcons({ documentText });

/** The school's monthly safety reports. */
@Component({
  selector: 'app-month-report-list-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Avatar, DatePipe, IonFooter, ListContent, PageHeader, RowOf],
  template: `
    <ion-header heading="安全月报" />
    <ion-content list empty="没有数据" [rowHeight]="rowHeight">
      <ng-template [rowOf]="reports" let-report>
        <button class="row opens" [style.height.px]="rowHeight" (click)="open(report.id)">
          <app-avatar of="document-text" />
          <span class="grow">
            <strong class="cut">{{ fixDate(report.reportDate) | date: 'yyyy年MM月' }}校园安全月报</strong>
            <span class="about soft small">
              <span class="grow cut">{{ report.author || '校园发布' }}</span>
              {{ mToMs(report.createTime) | date: 'yyyy/MM/dd' }}
            </span>
          </span>
        </button>
      </ng-template>
    </ion-content>
    @if (mayCreate()) {
      <ion-footer class="actions">
        <button class="main" (click)="add()">创建月报</button>
      </ion-footer>
    }
  `,
  styles: `
    .row {
      background: var(--surface);
    }
    .about {
      display: flex;
      gap: var(--gap);
    }
  `,
})
export class MonthReportListPage {
  private readonly nav = inject(NavService);
  private readonly profile = inject(ProfileService);
  private readonly service = inject(MonthReportService);

  protected readonly mayCreate = computed(() => this.profile.checkPermission('sreport.report:create'));
  protected readonly reports = pagedList(
    () => this.profile.checkPermission('sreport.report:read'),
    async (allowed, page): Promise<Reply<PageResult<FiledReport> | null>> =>
      allowed ? this.service.page(page) : { ok: true, data: null },
    1,
  );
  protected readonly fixDate = fixDate;
  protected readonly mToMs = mToMs;
  protected readonly rowHeight = 76;

  constructor() {
    closeWhenRefused(this.reports);
    leadsTo(() => ['MonthReportDetailPage', this.mayCreate() ? 'MonthReportAddPage' : null]);
    whenSent(
      () => 'sreport',
      () => void this.reports.reload(),
    );
  }

  protected open(id: string): void {
    void this.nav.push('MonthReportDetailPage', { id });
  }

  protected add(): void {
    void this.nav.push('MonthReportAddPage');
  }
}
