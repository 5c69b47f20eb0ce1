/*
 * Lists visits page by page, with one row of tabs for the parts of a list and one for the status
 * filters of the chosen part. `kind` picks an entry of `LISTS`, and from there the signals build
 * on each other: `list`, `parts`, `part`, its `filter` and finally the request in `orders`. A row
 * of tabs appears only if there is more than one choice. Opening a row leads to the detail page
 * that belongs to the chosen part.
 */
import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Avatar } from '../../components/avatar.component';
import { ListContent } from '../../components/list-content.component';
import { closeWhenRefused } from '../../components/loaded';
import { PageHeader } from '../../components/page-header.component';
import { pagedList } from '../../components/paged-list';
import { ReportRow } from '../../components/report-row.component';
import { Tabs } from '../../components/tabs.component';
import { leadsTo } from '../../core/load-ahead';
import { NavService } from '../../core/nav.service';
import { ProfileService } from '../../core/profile.service';
import { whenSent } from '../../core/sent';
import { mToMs } from '../../core/times';
import { RowOf } from '../../directives/row-of.directive';
import { VisitService, type VisitOrder, type VisitPages } from './visit.service';

interface Filter {
  label: string;
  /** Of the orders sought; empty for all. */
  status: string;
}

/** Orders of one kind, by their status. */
interface Part {
  label: string;
  /**
   * Must not be empty: the first filter is the one chosen at the start.
   */
  filters: readonly Filter[];
  /**
   * Gets the service as an argument because `LISTS` is a module constant, created where nothing
   * can be injected.
   */
  load: (service: VisitService, status: string, page: number) => Promise<VisitPages>;
  detail: 'AccessManagementDetailPage' | 'AccessStaffDetailPage' | 'AccessInviteDetailPage';
  /** Makes a new order, for whoever has the right to. */
  add?: { label: string; right: string; page: 'AccessManagementAddPage' | 'AccessStaffAddPage' };
}

interface Kind {
  heading: string;
  right?: string;
  parts: readonly Part[];
  /** Who is visited, rather than who comes. */
  namesHost?: true;
}

/**
 * Shared by the visitor's list and both parts of the host's. The status is the key of the expired
 * state in `STATUSES`.
 */
const EXPIRED: Filter = { label: '已过期', status: '5' };

const LISTS = {
  /** Of the visitor. */
  own: {
    heading: '来访预约',
    right: 'accessPar:read',
    namesHost: true,
    parts: [
      {
        label: '',
        filters: [{ label: '全部', status: '' }, { label: '已回复', status: '1' }, EXPIRED],
        load: (service, status, page) => service.own(status, page),
        detail: 'AccessManagementDetailPage',
        add: { label: '来访预约', right: 'accessPar:create', page: 'AccessManagementAddPage' },
      },
    ],
  },
  /** Of who is visited. */
  staff: {
    heading: '预约管理',
    right: 'accessStaf:read',
    parts: [
      {
        label: '访客预约',
        filters: [
          { label: '所有预约', status: '' },
          { label: '待回复', status: '0' },
          { label: '已回复', status: '1' },
          EXPIRED,
        ],
        load: (service, status, page) => service.received('selfOrder', status, page),
        detail: 'AccessStaffDetailPage',
      },
      {
        label: '我邀请的',
        filters: [{ label: '所有预约', status: '' }, EXPIRED, { label: '已取消', status: '6' }],
        load: (service, status, page) => service.received('invitation', status, page),
        detail: 'AccessInviteDetailPage',
        add: { label: '新建邀请', right: 'accessStaf:create', page: 'AccessStaffAddPage' },
      },
    ],
  },
  todo: {
    heading: '预约管理',
    parts: [
      {
        label: '',
        filters: [{ label: '待回复', status: '0' }],
        // The status isn't needed here, but the part must still have a filter, since each part
        // starts with its first one. As it is the only one, no tabs are shown for it.
        load: (service, _, page) => service.waiting(page),
        detail: 'AccessStaffDetailPage',
      },
    ],
  },
} satisfies Record<string, Kind>;

/** Visits by their status: those that the user wants to make, or those to the user. */
@Component({
  selector: 'app-visit-list-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Avatar, DatePipe, IonFooter, ListContent, PageHeader, ReportRow, RowOf, Tabs],
  template: `
    <ion-header [heading]="list().heading">
      @if (parts().length > 1) {
        <app-tabs below [tabs]="parts()" [(chosen)]="part" (again)="orders.reload()" />
      }
      @if (part().filters.length > 1) {
        <app-tabs below [tabs]="part().filters" [(chosen)]="part().filter" (again)="orders.reload()" />
      }
    </ion-header>
    <ion-content list empty="没有数据" [rowHeight]="rowHeight">
      <ng-template [rowOf]="orders" let-order>
        @let name = list().namesHost ? order.interviewee : order.name;
        <app-report-row
          [style.height.px]="rowHeight"
          [heading]="name"
          (opened)="open(order)"
        >
          <app-avatar [name]="name" />
          <span>{{ list().namesHost ? order.intervieweeMobile : order.mobile }}</span>
          <span>到访时间：{{ mToMs(order.orderTime) | date: 'yyyy/MM/dd HH:mm' }}  {{ order.followNumber || 0 }}人</span>
        </app-report-row>
      </ng-template>
    </ion-content>
    @if (add(); as add) {
      <ion-footer class="actions">
        <button class="main" (click)="nav.push(add.page)">{{ add.label }}</button>
      </ion-footer>
    }
  `,
})
export class VisitListPage {
  readonly kind = input.required<keyof typeof LISTS>();

  private readonly profile = inject(ProfileService);
  private readonly service = inject(VisitService);
  protected readonly nav = inject(NavService);

  /**
   * The return type widens the entry to `Kind`. `LISTS` itself keeps the exact type of each entry,
   * and there `right` and `namesHost` don't exist on all of them.
   */
  protected readonly list = computed((): Kind => LISTS[this.kind()]);
  /** Each keeps its own filter while the other is looked at. */
  protected readonly parts = computed(() =>
    this.list().parts.map((part) => ({ ...part, filter: signal(part.filters[0]!) })),
  );
  /**
   * The tabs can write to it, yet it falls back to the first part when `parts` is computed anew,
   * which happens when `kind` changes. A plain signal would keep a part of the previous list.
   */
  protected readonly part = linkedSignal(() => this.parts()[0]!);
  /**
   * Undefined if the part has no such button or the user lacks the right. The footer and the
   * constructor's `leadsTo` both rely on this.
   */
  protected readonly add = computed(() => {
    const { add } = this.part();
    return add && this.profile.checkPermission(add.right) ? add : undefined;
  });
  /**
   * The first function reads all the signals and the second works only with the values it is
   * given. With `staff`, its first part and the filter 待回复, `load` is called with status '0' and
   * asks for `selfOrder` visits. A user without the right gets an ok reply with no data, and no
   * request is made.
   */
  protected readonly orders = pagedList(
    () => {
      const { right } = this.list();
      const { load, filter } = this.part();
      return { load, status: filter().status, allowed: !right || this.profile.checkPermission(right) };
    },
    async ({ load, status, allowed }, page): Promise<VisitPages> =>
      allowed ? load(this.service, status, page) : { ok: true, data: null },
    1,
  );
  /**
   * Orders hold seconds, while the date pipe expects milliseconds. It is a field because templates
   * can't reach imports.
   */
  protected readonly mToMs = mToMs;
  /**
   * Given to the list and set as the height of each row, so the two can't drift apart.
   */
  protected readonly rowHeight = 106;

  constructor() {
    closeWhenRefused(this.orders);
    // A function, because `part` depends on the required input `kind`, which throws if it is read
    // in the constructor. The second entry is undefined when nothing can be added.
    leadsTo(() => [this.part().detail, this.add()?.page]);
    whenSent(
      () => 'accessStaf',
      () => void this.orders.reload(),
    );
  }

  /**
   * The page depends on the part: in `staff`, a booking opens `AccessStaffDetailPage` and an
   * invitation `AccessInviteDetailPage`. Only the id is handed over, not the order.
   */
  protected open({ id }: VisitOrder): void {
    void this.nav.push(this.part().detail, { id });
  }
}
