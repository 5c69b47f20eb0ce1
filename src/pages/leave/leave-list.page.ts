/*
 * Shows leaves in a paged list, with one page class serving three kinds of list. The kind input
 * picks an entry of LISTS, which supplies the heading, the tabs, the required permission, the load
 * function and the detail page to open. The chosen tab and the permission together form the query
 * of the paged list, so a change of either leads to a new load. Changes to leaves reported by
 * other pages reload the list too.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, linkedSignal } from '@angular/core';
import { IonFooter } from '@ionic/angular/ion-footer';
import { ListContent } from '../../components/lists/list-content.component';
import { pagedList } from '../../components/lists/paged-list';
import { closeWhenRefused } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { Tabs } from '../../components/page/tabs.component';
import { Avatar } from '../../components/rows/avatar.component';
import { ReportRow, reportRowHeight } from '../../components/rows/report-row.component';
import { preloadPages } from '../../core/navigation/load-ahead';
import { NavService } from '../../core/navigation/nav.service';
import { ProfileService } from '../../core/profile.service';
import { whenChanged } from '../../core/requests/record-changes';
import { minuteOf } from '../../core/texts/days';
import { sameId } from '../../core/texts/texts';
import { RowOf } from '../../directives/row-of.directive';
import { STATES, categoryOf } from './leave';
import { LeaveService, type Leave, type LeavePages, type LeaveState } from './leave.service';

/**
 * A tab doubles as part of the query: its state is what the load function receives.
 */
interface Tab {
  label: string;
  state: LeaveState;
}

interface List {
  heading: string;
  tabs: readonly Tab[];
  right: string;
  /** Whether the list contains the leaves of all the user's schools. */
  everywhere?: true;
  /**
   * Gets the service as an argument because the lists are module constants, created where nothing
   * can be injected.
   */
  load: (service: LeaveService, state: LeaveState, page: number) => Promise<LeavePages>;
  detail: 'LeaveDetailPage' | 'LeaveApprovalDetailPage';
}

const WAITING: Tab = { label: '待审批', state: 'CREATED' };
const CANCELLED: Tab = { label: '已撤销', state: 'RETURN' };

const LISTS = {
  own: {
    heading: '请假记录',
    tabs: [WAITING, { label: '审批同意', state: 'PASSED' }, { label: '审批拒绝', state: 'REFUSED' }, CANCELLED],
    right: 'leave:*',
    load: (service, state, page) => service.ownLeaves(state, page),
    detail: 'LeaveDetailPage',
  },
  approval: {
    heading: '请假审批',
    tabs: [WAITING, { label: '已审批', state: 'PASSED' }, CANCELLED],
    right: 'leaveApro:read',
    load: (service, state, page) => service.leavesToApprove(state, page),
    detail: 'LeaveApprovalDetailPage',
  },
  todo: {
    heading: '请假审批',
    tabs: [WAITING],
    right: 'leaveApro:audit',
    everywhere: true,
    // Uses the same request as the approval list, but the third argument extends it to all
    // schools, in line with the everywhere flag.
    load: (service, state, page) => service.leavesToApprove(state, page, true),
    detail: 'LeaveApprovalDetailPage',
  },
} satisfies Record<string, List>;

/** The leaves that the user has submitted, or those for which the user is the approver, by state. */
@Component({
  selector: 'app-leave-list-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Avatar, IonFooter, ListContent, PageHeader, ReportRow, RowOf, Tabs],
  template: `
    <ion-header [heading]="list().heading">
      @if (list().tabs.length > 1) {
        <app-tabs below [tabs]="list().tabs" [(chosen)]="tab" (reselected)="leaves.reload()" />
      }
    </ion-header>
    <ion-content list empty="没有数据" [rowHeight]="rowHeight">
      <ng-template [rowOf]="leaves" let-leave>
        <app-report-row
          [heading]="leave.name"
          [state]="states[leave.state]?.[0]"
          [colour]="states[leave.state]?.[1] ?? ''"
          (opened)="open(leave)"
        >
          <app-avatar [src]="leave.photo" />
          <span class="fact">
            <strong class="grow cut">{{ categoryOf(leave) }}</strong>
            {{ minuteOf(leave.createTime) }}
          </span>
          <span class="fact"><span class="cut">开始时间：</span>{{ minuteOf(leave.startTime) }}</span>
          <span class="fact"><span class="cut">结束时间：</span>{{ minuteOf(leave.endTime) }}</span>
        </app-report-row>
      </ng-template>
    </ion-content>
    @if (kind() === 'own') {
      <ion-footer class="actions">
        <button class="main" (click)="add()">我要请假</button>
      </ion-footer>
    }
  `,
  styles: `
    app-avatar {
      font-size: 28px;
    }
  `,
})
export class LeaveListPage {
  readonly kind = input.required<keyof typeof LISTS>();

  private readonly nav = inject(NavService);
  private readonly profile = inject(ProfileService);
  private readonly service = inject(LeaveService);

  protected readonly list = computed((): List => LISTS[this.kind()]);
  /**
   * Starts at the first tab and returns to it if the list changes, yet stays writable for the
   * user's choice. The assertion holds because each entry of LISTS has at least one tab.
   */
  protected readonly tab = linkedSignal(() => this.list().tabs[0]!);
  private readonly allowed = computed(() => {
    const { right, everywhere } = this.list();
    return this.profile.checkPermission(right, everywhere);
  });
  /**
   * Without the permission, no request is sent and a successful result without data is returned,
   * so the user sees an empty list instead of an error. Since allowed is part of the query, the
   * leaves are loaded once the permission is there.
   */
  protected readonly leaves = pagedList(
    () => ({ ...this.tab(), allowed: this.allowed() }),
    async ({ state, allowed }, page): Promise<LeavePages> =>
      allowed ? this.list().load(this.service, state, page) : { ok: true, data: null },
    1,
  );
  /**
   * Templates can reach members of the class but not imports, so these are exposed as fields.
   */
  protected readonly states = STATES;
  protected readonly categoryOf = categoryOf;
  protected readonly minuteOf = minuteOf;
  protected readonly rowHeight = reportRowHeight(false);

  constructor() {
    closeWhenRefused(this.leaves);
    // Just the user's own list has a button for a new leave, so the form isn't preloaded for the
    // others.
    preloadPages(() => [this.list().detail, this.kind() === 'own' ? 'LeaveAddPage' : null]);
    // The key equals the one in the changes option of the leave actions, so a submission,
    // decision, withdrawal or cancellation ends up here. A new record calls reload(false), any
    // other change reload(true).
    whenChanged(
      () => 'leaveApro',
      ({ isNew }) => void this.leaves.reload(!isNew),
    );
  }

  /** In the list with the leaves of all schools, each leave opens in the relation in which the user is its approver. */
  protected async open({ id, ownerId }: Leave): Promise<void> {
    const { everywhere, detail } = this.list();
    // Stays undefined for lists without the everywhere flag, and also if no relation matches the
    // leave's owner. The detail page is then opened without a particular relation.
    const owner = everywhere && this.profile.relationArr().find((one) => sameId(one.domainUserId, ownerId));
    await this.nav.pushNamed(detail, { id }, owner || undefined);
  }

  /**
   * Passes no leave, so the form starts as a new one and preselects the first child.
   */
  protected add(): void {
    void this.nav.push('LeaveAddPage');
  }
}
