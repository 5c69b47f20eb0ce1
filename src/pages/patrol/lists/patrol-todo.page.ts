/*
 * Lists the user's open tasks by cycle, for the current period or without a time limit, and
 * switches to a task's school before opening it. The chosen tab, `all` and the clock's day
 * determine the list's request, while the badges also need separate counts for each tab. A changed
 * patrol reloads the list and the counts, but showing the page again reloads only the counts. A
 * new day reloads the counts and, unless `all` is set, the list.
 */
import { ChangeDetectionStrategy, Component, computed, inject, linkedSignal, signal } from '@angular/core';
import { IonFooter } from '@ionic/angular/ion-footer';
import { ListContent } from '../../../components/lists/list-content.component';
import { pagedList } from '../../../components/lists/paged-list';
import { PageHeader } from '../../../components/page/page-header.component';
import { ScanButton } from '../../../components/page/scan-button.component';
import { Tabs } from '../../../components/page/tabs.component';
import { UtilService } from '../../../core/dialogs/util.service';
import { roleOf } from '../../../core/features/features';
import { NavService } from '../../../core/navigation/nav.service';
import { ProfileService } from '../../../core/profile.service';
import { whenShownOrChanged, whenChanged } from '../../../core/requests/record-changes';
import { Clock } from '../../../core/texts/clock';
import { RowOf } from '../../../directives/row-of.directive';
import type { PatrolCycle, PatrolTask } from '../patrol';
import { PlanningService } from '../planning/planning.service';
import { releasing } from './releasing';
import { PatrolTaskRow } from './task-row.component';

/**
 * `now` names the current period on the period button and in its menu, such as '本周' for the weekly
 * tab.
 */
interface CycleTab {
  label: string;
  type: PatrolCycle;
  now: string;
}

/**
 * The position links each tab to its badge, because `loadCounts` and `badges` both go through this
 * array in order.
 */
const TABS: readonly CycleTab[] = [
  { label: '日巡查', type: 'DAY', now: '本日' },
  { label: '周巡查', type: 'WEEK', now: '本周' },
  { label: '月巡查', type: 'MONTH', now: '本月' },
  { label: '专项巡查', type: 'SPECIAL', now: '本日' },
];

/** The user's open patrol tasks in all schools. */
@Component({
  selector: 'app-patrol-todo-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonFooter, ListContent, PageHeader, PatrolTaskRow, RowOf, ScanButton, Tabs],
  template: `
    <ion-header heading="待办巡查">
      @if (releasing.allowed()) {
        <app-scan-button label="扫码发布" (scan)="releasing.scan()" />
      }
      <app-tabs below [tabs]="tabs" [counts]="badges()" [(chosen)]="tab" (reselected)="reload()" />
    </ion-header>
    <ion-content list>
      <button class="link dropdown" (click)="selectPeriod()">{{ all() ? '全部' : tab().now }}</button>
      <ng-template [rowOf]="list" let-task>
        <app-patrol-task-row [task]="task" [todo]="isOneSchool() ? 'school' : 'schools'" (opened)="open(task)" />
      </ng-template>
    </ion-content>
    @if (isOneSchool() && releasing.allowed()) {
      <ion-footer class="actions"><button class="main" (click)="releasing.release()">发布巡查</button></ion-footer>
    }
  `,
  styles: `
    .link {
      margin-inline: var(--edge);
    }
  `,
})
export class PatrolTodoPage {
  private readonly clock = inject(Clock);
  private readonly nav = inject(NavService);
  private readonly planning = inject(PlanningService);
  private readonly profile = inject(ProfileService);
  private readonly util = inject(UtilService);

  protected readonly tabs = TABS;
  /**
   * Has to hold an element of `TABS` itself, because `badges` finds the chosen tab by identity.
   */
  protected readonly tab = signal(TABS[0]!);
  /** Whether to list all open tasks, not only today's, this week's or this month's. */
  protected readonly all = linkedSignal({ source: this.tab, computation: () => false });
  /**
   * `day` is today's date for every cycle, including weeks and months, and undefined when all open
   * tasks are wanted.
   */
  protected readonly list = pagedList(
    () => ({ type: this.tab().type, day: this.all() ? undefined : this.clock.today() }),
    ({ type, day }, page) => this.planning.todo(type, day, page),
  );
  private readonly counts = signal<readonly number[]>([]);
  /**
   * The chosen tab shows the list's own total, which also follows `all`. If that total is missing
   * or 0, the loaded count takes its place. For example, counts of [2, 5, 0, 1] and a total of 7
   * on the weekly tab give [2, 7, 0, 1].
   */
  protected readonly badges = computed(() =>
    TABS.map((tab, index) => (tab === this.tab() && this.list.total()) || (this.counts()[index] ?? 0)),
  );
  protected readonly isOneSchool = this.profile.isOneSchool;
  protected readonly releasing = releasing();

  constructor() {
    whenShownOrChanged(
      () => {
        // Reading this signal makes the counts reload on a new day.
        this.clock.today();
        return 'patrol';
      },
      () => void this.loadCounts(),
    );
    // Separate from the counts above, so that returning to the page doesn't reload the list. After
    // an edit, `isNew` is false and the list reloads in place.
    whenChanged(
      () => 'patrol',
      ({ isNew }) => void this.list.reload(!isNew),
    );
  }

  protected async selectPeriod(): Promise<void> {
    const all = await this.util.choose('', [
      { text: this.tab().now, value: false },
      { text: '全部', value: true },
    ]);
    // Undefined means that nothing was chosen, so the period stays. A plain truth test would also
    // ignore the choice `false`.
    if (all !== undefined) this.all.set(all);
  }

  protected async open({ id, domain }: PatrolTask): Promise<void> {
    // The tasks can belong to different schools, so the switch to the task's `domain` is awaited
    // before the detail page opens.
    await this.profile.changeDomain(domain, roleOf('patrol'));
    await this.nav.push('PatrolDetailPage', { id });
  }

  /** Shows the current day, week or month again, and reloads the list and the counts. */
  protected async reload(): Promise<void> {
    // Changing `all` also reloads the list.
    const list = this.all() ? this.all.set(false) : this.list.reload();
    // `set` returns undefined, which `Promise.all` treats as already done. In that case only the
    // counts are awaited here.
    await Promise.all([list, this.loadCounts()]);
  }

  private async loadCounts(): Promise<void> {
    // Read once, so that the counts of all tabs refer to the same day even if midnight passes
    // during the requests.
    const today = this.clock.today();
    const totals = await Promise.all(TABS.map(({ type }) => this.planning.countTodo(type, today)));
    // A missing total keeps the tab's previous count, or 0 if there is none. For example, totals
    // of [3, undefined, 0, 1] over [2, 5, 4, 1] give [3, 5, 0, 1]. `??` lets the real 0 replace
    // the 4.
    this.counts.update((counts) => totals.map((total, index) => total ?? counts[index] ?? 0));
  }
}
