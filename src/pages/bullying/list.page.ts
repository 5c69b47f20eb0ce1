/*
 * Lists reports by tab and search, and offers reporting, opening and revoking. Permissions decide
 * the role first: `manage` selects the tabs, the labels of the rows and whether the query is
 * limited to the user's own reports. Tab, search and role together form the parameters of `list`,
 * which requests the pages. Changes to bullying reports announced elsewhere reload the list.
 */
import { ChangeDetectionStrategy, Component, computed, inject, linkedSignal } from '@angular/core';
import { IonFooter } from '@ionic/angular/ion-footer';
import { FilterButtons } from '../../components/filters/filter-buttons.component';
import { ListContent } from '../../components/lists/list-content.component';
import { pagedList } from '../../components/lists/paged-list';
import { closeWhenRefused } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { ScanButton } from '../../components/page/scan-button.component';
import { Tabs } from '../../components/page/tabs.component';
import { reportRowHeight } from '../../components/rows/report-row.component';
import { preloadPages } from '../../core/navigation/load-ahead';
import { NavService } from '../../core/navigation/nav.service';
import { ProfileService } from '../../core/profile.service';
import { whenChanged } from '../../core/requests/record-changes';
import { RowOf } from '../../directives/row-of.directive';
import { BullyingRow } from './bullying-row.component';
import { BullyingService } from './bullying.service';
import type { BullyingReport } from './report';
import { reporting } from './reporting';
import { NO_SEARCH, type Search } from './search.page';

interface Tab {
  label: string;
  state?: string;
}

const ALL_TAB: Tab = { label: '全部' };
const DONE_TABS: readonly Tab[] = [
  { label: '已化解', state: 'COMPLETED' },
  { label: '已撤销', state: 'CANCELED' },
];
const HANDLER_TABS: readonly Tab[] = [
  ALL_TAB,
  { label: '待分派', state: 'CREATED' },
  { label: '待化解', state: 'ASSIGNED' },
  ...DONE_TABS,
];
/**
 * Reporters see no difference between waiting for a dispatch and for a settlement by name: the
 * state CREATED is "待分派" for handlers but "待化解" here.
 */
const REPORTER_TABS: readonly Tab[] = [ALL_TAB, { label: '待化解', state: 'CREATED' }, ...DONE_TABS];

/** The reports of the selected school. Users who don't handle reports see only their own reports. */
@Component({
  selector: 'app-bullying-list-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [BullyingRow, FilterButtons, IonFooter, ListContent, PageHeader, RowOf, ScanButton, Tabs],
  template: `
    <ion-header heading="欺凌上报">
      <app-scan-button label="扫码上报" (scan)="reporting.scan()" />
      <div below>
        <app-tabs [tabs]="tabs()" [(chosen)]="tab" (reselected)="list.reload()" />
        <app-filter-buttons [filter]="filter" />
      </div>
    </ion-header>
    <ion-content list [rowHeight]="rowHeight" empty="没有数据">
      <ng-template [rowOf]="list" let-report>
        <app-bullying-row
          [report]="report"
          [forHandler]="manage()"
          [revocable]="revocable(report)"
          (opened)="open(report)"
          (revoked)="reporting.revoke(report)"
        />
      </ng-template>
    </ion-content>
    @if (reporting.may('create')) {
      <ion-footer class="actions"><button class="main" (click)="reporting.report()">手动上报</button></ion-footer>
    }
  `,
  styles: `
    div {
      display: flex;
      padding-inline-end: var(--gap);
    }
  `,
})
export class BullyingListPage {
  private readonly nav = inject(NavService);
  private readonly profile = inject(ProfileService);
  private readonly reports = inject(BullyingService);

  protected readonly reporting = reporting();
  /**
   * Must agree with the rows below, which leave `showSchool` at its default, false.
   */
  protected readonly rowHeight = reportRowHeight(false);
  /**
   * One of the two permissions is enough to be treated as a handler.
   */
  protected readonly manage = computed(() => this.reporting.may('dispatch') || this.reporting.may('dealwith'));
  protected readonly tabs = computed(() => (this.manage() ? HANDLER_TABS : REPORTER_TABS));
  /**
   * Returns to the first tab when the role changes, because the chosen tab may not exist in the
   * other set. The sets are constants, so nothing is reset while the role stays the same.
   */
  protected readonly tab = linkedSignal(() => this.tabs()[0]!);

  /** Reset when the relation changes, because the filter may contain an area of the previous school. */
  private readonly search = linkedSignal<unknown, Search | undefined>({
    source: this.profile.currentRet,
    // Ignores the old value, so a change of the relation drops the search. Until then, `set`
    // replaces it as in an ordinary signal.
    computation: () => undefined,
  });
  protected readonly filter = {
    form: this.search.asReadonly(),
    reset: () => this.search.set(undefined),
    choose: async () => {
      const params = { data: this.search(), canExport: this.reporting.may('export') };
      // A sheet closed without a result keeps the current search. To clear it, `reset` is used.
      this.search.set((await this.nav.modal('BullyingSearchPage', params, { cssClass: 'sheet' })) ?? this.search());
    },
  };

  protected readonly list = pagedList(
    () => {
      const { state } = this.tab();
      const member = this.profile.currentRet()?.domainUserId;
      const { filter } = this.search() ?? NO_SEARCH;
      // Conditions that don't apply are left out instead of sent empty. A reporter with the id 42
      // on the tab "已撤销" gets `createBy` 42 and `state` CANCELED; a handler on "全部" gets only the
      // filter.
      const query = { ...(!this.manage() && { createBy: member }), ...(state && { state }), ...filter };
      // The loader doesn't read `member`. A handler's query has no `createBy`, so `member` is what
      // makes the parameters differ between two members.
      return { query, member, allowed: this.reporting.may('read') };
    },
    async ({ query, allowed }, page) => {
      // Without the permission to read, no request is sent, and the list gets a successful reply
      // without data.
      if (!allowed) return { ok: true, data: null };
      return this.reports.list(query, page);
    },
    1,
  );

  constructor() {
    closeWhenRefused(this.list);
    preloadPages(() => ['BullyingDetailPage', 'BullyingAddPage']);
    whenChanged(
      () => 'bullying',
      ({ isNew }) => void this.list.reload(!isNew),
    );
  }

  /** Whether the user can revoke a report: dispatchers until its dispatch, reporters until a dispatcher views it. */
  protected revocable({ state, createBy, checkView }: BullyingReport): boolean {
    // Dispatchers and reporters both need the permission `reback`, and any state after CREATED
    // rules out revoking.
    if (state !== 'CREATED' || !this.reporting.may('reback')) return false;
    // Once `checkView` is set, the reporter's own report is no longer revocable for the reporter,
    // but still is for a dispatcher.
    return this.reporting.may('dispatch') || (this.profile.isMine(createBy) && !checkView);
  }

  protected open({ id }: BullyingReport): void {
    // `manage` makes the detail page load the steps as well, so reporters open it without them.
    void this.nav.push('BullyingDetailPage', { id, manage: this.manage() });
  }
}
