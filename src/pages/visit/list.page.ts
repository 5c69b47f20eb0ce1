/*
 * Shows one of the lists in `LISTS`, chosen by `kind`, as rows that open the details of a visit.
 * The list supplies the tabs, and the selected tab supplies its filters, the function that loads a
 * page of visits, the detail page and perhaps a button for a new visit. `orders` combines the
 * selected tab and filter with the user's permission and loads accordingly. Records changed
 * elsewhere also make it load again.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { IonFooter } from '@ionic/angular/ion-footer';
import { ListContent } from '../../components/lists/list-content.component';
import { pagedList } from '../../components/lists/paged-list';
import { closeWhenRefused } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { Tabs } from '../../components/page/tabs.component';
import { Avatar } from '../../components/rows/avatar.component';
import { ReportRow } from '../../components/rows/report-row.component';
import { preloadPages } from '../../core/navigation/load-ahead';
import { NavService } from '../../core/navigation/nav.service';
import { ProfileService } from '../../core/profile.service';
import { whenChanged } from '../../core/requests/record-changes';
import { minuteOf } from '../../core/texts/days';
import { RowOf } from '../../directives/row-of.directive';
import { LISTS, type List } from './lists';
import { STATUSES, badgeOf } from './visit';
import { VisitService, type VisitOrder, type VisitPages } from './visit.service';

/** Visits that the user booked, or visits to the user. */
@Component({
  selector: 'app-visit-list-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Avatar, IonFooter, ListContent, PageHeader, ReportRow, RowOf, Tabs],
  template: `
    <ion-header [heading]="list().heading">
      @if (tabs().length > 1) {
        <app-tabs below [tabs]="tabs()" [(chosen)]="tab" (reselected)="orders.reload()" />
      }
      @if (tab().filters.length > 1) {
        <app-tabs below [tabs]="tab().filters" [(chosen)]="tab().filter" (reselected)="orders.reload()" />
      }
    </ion-header>
    <ion-content list empty="没有数据" [rowHeight]="rowHeight">
      <ng-template [rowOf]="orders" let-order>
        @let other = otherPerson(order);
        <app-report-row
          [heading]="other.name || '未填写'"
          [state]="badgeOf(order, list().side)"
          [colour]="statuses[order.visitorStatus ?? '']?.colour ?? ''"
          (opened)="open(order)"
        >
          <app-avatar [name]="other.name" />
          <span class="cut">{{ other.phone }}&ensp;随访{{ order.followNumber || 0 }}人</span>
          <span class="fact">
            <span class="cut">{{ kind() === 'todo' ? '' : '预约' }}到访时间：</span>{{ minuteOf(order.orderTime) }}
          </span>
        </app-report-row>
      </ng-template>
    </ion-content>
    @if (add(); as add) {
      <ion-footer class="actions">
        <button class="main" (click)="nav.push(add.page)">{{ add.label }}</button>
      </ion-footer>
    }
  `,
  styles: `
    app-tabs + app-tabs {
      border-top: 1px solid var(--line);
    }
    app-avatar {
      font-size: 24px;
    }
  `,
})
export class VisitListPage {
  /**
   * One of the keys of `LISTS`. It cannot be read before the input is set, so everything derived
   * from it is computed.
   */
  readonly kind = input.required<keyof typeof LISTS>();

  private readonly profile = inject(ProfileService);
  private readonly service = inject(VisitService);
  protected readonly nav = inject(NavService);

  protected readonly list = computed((): List => LISTS[this.kind()]);
  /** Each tab keeps its filter while another tab is selected. */
  protected readonly tabs = computed(() =>
    this.list().tabs.map((tab) => ({ ...tab, filter: signal(tab.filters[0]!) })),
  );
  /**
   * Starts at the first tab, and returns to it if `kind` changes and the tabs are built anew. The
   * template can still set it, which a computed signal would not allow.
   */
  protected readonly tab = linkedSignal(() => this.tabs()[0]!);
  /**
   * Undefined if the tab offers no new visit or the user lacks the right for it, and then the
   * footer is left out.
   */
  protected readonly add = computed(() => {
    const { add } = this.tab();
    return add && this.profile.checkPermission(add.right) ? add : undefined;
  });
  protected readonly orders = pagedList(
    () => {
      const { right } = this.list();
      const { load, filter } = this.tab();
      return { load, status: filter().status, allowed: !right || this.profile.checkPermission(right) };
    },
    async ({ load, status, allowed }, page): Promise<VisitPages> =>
      allowed ? load(this.service, status, page) : { ok: true, data: null },
    1,
  );
  protected readonly statuses = STATUSES;
  protected readonly badgeOf = badgeOf;
  protected readonly minuteOf = minuteOf;
  /** In pixels. Rows of visits have one line less than rows of reports. */
  protected readonly rowHeight = 107;

  constructor() {
    closeWhenRefused(this.orders);
    // A function, because neither the required input nor the tab derived from it can be read in
    // the constructor.
    preloadPages(() => [this.tab().detail, this.add()?.page]);
    whenChanged(
      () => 'accessStaf',
      ({ isNew }) => void this.orders.reload(!isNew),
    );
  }

  protected otherPerson({ name, mobile, interviewee, intervieweeMobile }: VisitOrder) {
    // If the user is the visitor, the other person is the host, and otherwise the visitor. In the
    // list `own`, a row therefore shows `interviewee` and `intervieweeMobile`.
    return this.list().side === 'visitor' ? { name: interviewee, phone: intervieweeMobile } : { name, phone: mobile };
  }

  protected open({ id }: VisitOrder): void {
    // The page depends on the tab and not on the order: in the list `staff`, the first tab opens
    // `AccessStaffDetailPage` and the second one `AccessInviteDetailPage`.
    void this.nav.push(this.tab().detail, { id });
  }
}
