/*
 * Shows how many patrols were done and not done per month as a line chart. `counts` first checks
 * the permission and then requests the months of `range`; `months` and `series` are derived from
 * its data. Choosing other months replaces `range` and reloads, during which the former chart is
 * hidden but keeps its space.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { LoadStateComponent } from '../../../components/page/load-state.component';
import { loaded } from '../../../components/page/loaded';
import { PageHeader } from '../../../components/page/page-header.component';
import { NavService } from '../../../core/navigation/nav.service';
import { ProfileService } from '../../../core/profile.service';
import type { Reply } from '../../../core/requests/api.service';
import { LineChart } from './line-chart.component';
import { getMonthBetween, lastMonths } from './month-range';
import { PortalStatisticsService, type MonthCounts } from './portal-statistics.service';

/**
 * Stands in for the service's reply when the permission is missing, so a refusal takes the same
 * path as a failed request and no request is made.
 */
const NOT_ALLOWED: Reply<never> = { ok: false, refused: true, status: 1104, message: '抱歉：您无权限查看相关内容' };
/**
 * One line of the chart per entry, in this order. `state` is matched against the counts; name and
 * colour go to the chart.
 */
const STATES = [
  { state: 'CHECKED', name: '已巡查', colour: '#2b7ee8' },
  { state: 'NEW', name: '未巡查', colour: '#ea6200' },
];

@Component({
  selector: 'app-portal-statistics-index-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, LineChart, LoadStateComponent, PageHeader],
  template: `
    <ion-header heading="安全巡查统计" />
    <ion-content>
      <div class="card"><button class="row opens" (click)="selectMonth()">日期选择</button></div>
      <div class="card padded">
        <h2>安全巡查统计</h2>
        <div>
          @if (months().length) {
            <app-line-chart [class.former]="counts.loading()" [labels]="months()" [series]="series()" />
          }
          @if (counts.loading() || !months().length) {
            <app-load-state [of]="counts" />
          }
        </div>
      </div>
    </ion-content>
  `,
  styles: `
    div > div {
      display: grid;
      align-items: center;
    }
    div > div > * {
      grid-area: 1 / 1;
    }
    /* The hidden chart keeps its space while other months are loading. */
    .former {
      visibility: hidden;
    }
  `,
})
export class PortalStatisticsIndexPage {
  private readonly nav = inject(NavService);
  private readonly profile = inject(ProfileService);
  private readonly statistics = inject(PortalStatisticsService);

  /** Not in the query of `counts`, because a new query removes the chart while loading. */
  private range = lastMonths();
  /**
   * `range` is a plain field read when the loader runs, so changing it alone loads nothing.
   */
  protected readonly counts = loaded(
    () => this.profile.checkPermission('portalCou:statistics'),
    (allowed): Promise<Reply<MonthCounts | null>> =>
      allowed ? this.statistics.patrols(getMonthBetween(this.range)) : Promise.resolve(NOT_ALLOWED),
  );
  /**
   * Sorted because the order of keys in a reply is not relied on. Months written as "yyyy-MM" sort
   * by time as plain text.
   */
  protected readonly months = computed(() => Object.keys(this.counts.data() ?? {}).sort());
  /**
   * Values follow the order of `months`, as the chart matches them to labels by index. A month
   * without a count for the state gives 0, which keeps the positions aligned; of several counts
   * the last one is used.
   */
  protected readonly series = computed(() =>
    STATES.map(({ state, ...series }) => ({
      ...series,
      values: this.months().map(
        (month) => this.counts.data()?.[month]?.findLast((count) => count.state === state)?.num ?? 0,
      ),
    })),
  );

  protected async selectMonth(): Promise<void> {
    const range = await this.nav.modal('PortalStatisticsSelectMonthPage', { data: this.range }, { cssClass: 'sheet' });
    if (!range) return;
    // Must be set before the reload, which would otherwise request the former months.
    this.range = range;
    await this.counts.reload();
  }
}
