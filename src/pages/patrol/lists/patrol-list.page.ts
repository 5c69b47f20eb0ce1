/*
 * Lists patrol tasks under tabs for all, open and done ones, with a filter and a badge for the
 * open tasks. The inputs form `scope` and the filter form becomes `conditions`. Both feed the
 * paged list and the badge, while the chosen tab affects only the list. A changed patrol reloads
 * both, but showing the page again refreshes only the badge.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, linkedSignal } from '@angular/core';
import { FilterButtons, createFilter, textAndDateFilters } from '../../../components/filters/filter-buttons.component';
import { ListContent } from '../../../components/lists/list-content.component';
import { pagedList } from '../../../components/lists/paged-list';
import { loaded } from '../../../components/page/loaded';
import { PageHeader } from '../../../components/page/page-header.component';
import { Tabs } from '../../../components/page/tabs.component';
import { NavService } from '../../../core/navigation/nav.service';
import { whenShown } from '../../../core/navigation/page';
import { whenChanged } from '../../../core/requests/record-changes';
import { RowOf } from '../../../directives/row-of.directive';
import { StatePipe } from '../../../pipes/state.pipe';
import type { PatrolTask } from '../patrol';
import { PlanningService } from '../planning/planning.service';
import { PatrolTaskRow } from './task-row.component';

interface StateTab {
  label: string;
  state?: PatrolTask['state'];
}
/**
 * The order matters. The template passes the badge counts by position, with the open tasks at
 * index 1, and `tab` falls back to the first entry.
 */
const TABS: readonly StateTab[] = [
  { label: '全部' },
  { label: '未巡查', state: 'NEW' },
  { label: '已巡查', state: 'CHECKED' },
];

/** The tasks of a cycle: the user's own, or all tasks of a plan. */
@Component({
  selector: 'app-patrol-list-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [FilterButtons, ListContent, PageHeader, PatrolTaskRow, RowOf, StatePipe, Tabs],
  template: `
    <ion-header [heading]="(type().toUpperCase() | state) ?? ''">
      <app-filter-buttons [filter]="filter" />
      <app-tabs
        below
        [tabs]="tabs"
        [counts]="[0, openCount.data()?.NEW ?? 0]"
        [(chosen)]="tab"
        (reselected)="reload()"
      />
    </ion-header>
    <ion-content list>
      <ng-template [rowOf]="list" let-task>
        <app-patrol-task-row [task]="task" (opened)="openTask(task)" />
      </ng-template>
    </ion-content>
  `,
})
export class PatrolListPage {
  readonly type = input('DAY');
  readonly school = input(false);
  /**
   * Narrows the list to the tasks of one plan. `PatrolPlansPage` passes it together with `school:
   * true`.
   */
  readonly patrolOverviewId = input<string>();
  /** The state of the initially selected tab. */
  readonly activeState = input<string>();

  private readonly nav = inject(NavService);
  private readonly planning = inject(PlanningService);

  protected readonly tabs = TABS;
  /**
   * Follows `activeState`, yet the tab bar can overwrite it. 'CHECKED' selects the third tab, and
   * a missing or unknown state selects the first.
   */
  protected readonly tab = linkedSignal(() => TABS.find(({ state }) => state === this.activeState()) ?? TABS[0]!);
  protected readonly filter = createFilter(() => 'patrol');
  private readonly scope = computed(() => {
    return { type: this.type(), school: this.school(), patrolOverviewId: this.patrolOverviewId() };
  });
  /**
   * Undefined while the filter has no form. A chosen area becomes a list with one entry, so
   * `areaId` 'a1' gives `areaIds: ['a1']`.
   */
  private readonly conditions = computed(() => {
    const form = this.filter.form();
    if (!form) return undefined;
    return { filters: textAndDateFilters(form, 'name', 'startDate'), areaIds: form.areaId ? [form.areaId] : undefined };
  });
  /**
   * The first function collects the signals that the request depends on, so a new scope, tab or
   * filter loads the list anew. The second fetches one page for those values.
   */
  protected readonly list = pagedList(
    () => ({ scope: this.scope(), state: this.tab().state, conditions: this.conditions() }),
    ({ scope, state, conditions }, page) => this.planning.tasks(scope, state, conditions, page),
  );
  /**
   * Leaves out the tab's state, so the badge keeps its number whichever tab is chosen.
   */
  protected readonly openCount = loaded(
    () => ({ scope: this.scope(), conditions: this.conditions() }),
    ({ scope, conditions }) => this.planning.countOpen(scope, conditions),
  );

  constructor() {
    // An edited task reloads the list in place, and a new one reloads it normally: `isNew` true
    // gives `inPlace` false.
    whenChanged(
      () => 'patrol',
      ({ isNew }) => void this.reload(!isNew),
    );
    whenShown(() => {
      // A request may already be running when the page appears, such as the first load. The check
      // avoids sending a second one.
      if (!this.openCount.loading()) void this.openCount.reload();
    });
  }

  protected async openTask({ id }: PatrolTask): Promise<void> {
    await this.nav.push('PatrolDetailPage', { id });
  }

  /**
   * The list and the badge reload together so that they agree. Choosing the current tab again
   * calls this without an argument, and so not in place.
   */
  protected async reload(inPlace = false): Promise<void> {
    await Promise.all([this.list.reload(inPlace), this.openCount.reload()]);
  }
}
