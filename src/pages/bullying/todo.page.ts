/*
 * Lists the reports that wait for the user and keeps the numbers on the tabs in step with the
 * list. The right to dispatch and the chosen tab decide which query the list sends. Loading the
 * first page bumps a counter, which triggers a new count. Opening a row first switches to the
 * school of the report, because the list spans several schools.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { IonFooter } from '@ionic/angular/ion-footer';
import { ListContent } from '../../components/lists/list-content.component';
import { pagedList } from '../../components/lists/paged-list';
import { closeWhenRefused } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { ScanButton } from '../../components/page/scan-button.component';
import { Tabs } from '../../components/page/tabs.component';
import { reportRowHeight } from '../../components/rows/report-row.component';
import { roleOf } from '../../core/features/features';
import { preloadPages } from '../../core/navigation/load-ahead';
import { NavService } from '../../core/navigation/nav.service';
import { ProfileService } from '../../core/profile.service';
import { whenShownOrChanged, whenChanged } from '../../core/requests/record-changes';
import { RowOf } from '../../directives/row-of.directive';
import { BullyingRow } from './bullying-row.component';
import { BullyingService } from './bullying.service';
import type { BullyingReport } from './report';
import { reporting } from './reporting';

/**
 * The chosen tab is recognised by comparing objects, so `tab` must hold one of these two constants
 * and not a copy with the same label.
 */
const TO_DISPATCH = { label: '待分派' };
const TO_SETTLE = { label: '待化解' };

/** The reports that wait for the user, from all schools. */
@Component({
  selector: 'app-bullying-todo-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [BullyingRow, IonFooter, ListContent, PageHeader, RowOf, ScanButton, Tabs],
  template: `
    <ion-header heading="欺凌上报">
      @if (reporting.may('create')) {
        <app-scan-button label="扫码上报" (scan)="reporting.scan()" />
      }
      @if (mayDispatch()) {
        <app-tabs below [tabs]="tabs" [counts]="counts()" [(chosen)]="tab" (reselected)="list.reload()" />
      }
    </ion-header>
    <ion-content list [rowHeight]="rowHeight()" empty="没有数据">
      <ng-template [rowOf]="list" let-report>
        <app-bullying-row
          [report]="report"
          [showSchool]="!isOneSchool()"
          [revocable]="report.state === 'CREATED' && reporting.may('reback')"
          (opened)="open(report)"
          (revoked)="reporting.revoke(report)"
        />
      </ng-template>
    </ion-content>
    @if (isOneSchool() && reporting.may('create')) {
      <ion-footer class="actions"><button class="main" (click)="reporting.report()">手动上报</button></ion-footer>
    }
  `,
})
export class BullyingTodoPage {
  private readonly nav = inject(NavService);
  private readonly profile = inject(ProfileService);
  private readonly reports = inject(BullyingService);

  protected readonly reporting = reporting();
  protected readonly isOneSchool = this.profile.isOneSchool;
  /**
   * Depends on the same condition as `showSchool` in the template. If the two differed, the height
   * given to the list wouldn't match the rows.
   */
  protected readonly rowHeight = computed(() => reportRowHeight(!this.isOneSchool()));
  /** Whether the user is a dispatcher in any school. */
  protected readonly mayDispatch = computed(() => this.profile.checkPermission('bullying:dispatch', true));

  /**
   * The order must match the array in `count`: first the number to dispatch, then the number to
   * settle.
   */
  protected readonly tabs = [TO_DISPATCH, TO_SETTLE];
  protected readonly tab = signal(TO_DISPATCH);
  protected readonly counts = signal<readonly number[]>([]);
  /**
   * Only the change of this number matters, not its value: it links the loading of the list to the
   * counting.
   */
  private readonly reloads = signal(0);
  /**
   * The result of the first function arrives in the loader as `dispatch`. Users who can't dispatch
   * see no tabs, so `tab` stays at `TO_DISPATCH` for them; the check of `mayDispatch` still gives
   * them the reports to settle.
   */
  protected readonly list = pagedList(
    () => this.mayDispatch() && this.tab() === TO_DISPATCH,
    async (dispatch, page) => {
      // Further pages belong to the same listing, so scrolling down doesn't count again.
      if (page === 1) this.reloads.update((times) => times + 1);
      // The service expects this member id, though its reply covers all schools.
      const defuseId = this.profile.currentRet()?.domainUserId ?? '';
      // A dispatcher gets the created reports whoever may settle them later, while the other query
      // is narrowed to those assigned to the user.
      const query = dispatch ? { state: 'CREATED' } : { state: 'ASSIGNED', defuseId };
      return this.reports.list({ isUpcoming: true, ...query }, page);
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
    whenShownOrChanged(
      () => {
        // Counts the to-dos again when the list reloads.
        this.reloads();
        return 'bullying';
      },
      () => void this.count(),
    );
  }

  /**
   * The switch of the school must finish before the page opens, so that the detail page starts in
   * the school of the report and not in the one selected before.
   */
  protected async open({ id, domain }: BullyingReport): Promise<void> {
    await this.profile.changeDomain(domain, roleOf('bullying'));
    await this.nav.push('BullyingDetailPage', { id, manage: true });
  }

  /**
   * The numbers appear only on the tabs, so users without tabs send no request. After a failed
   * reply the previous numbers stay, and a number missing from a successful reply becomes 0.
   */
  private async count(): Promise<void> {
    if (!this.mayDispatch()) return;
    const reply = await this.reports.count();
    if (reply.ok) this.counts.set([reply.data?.dispatchCount ?? 0, reply.data?.resolveCount ?? 0]);
  }
}
