/*
 * Turns the cycle and the filter form into the request of a paged list of plans, and leads from a
 * plan to its tasks. Each card shows the plan's done and open counts as they came with the list,
 * so a change to a patrol reloads the list to update them. The cycle in `type` also goes on to the
 * task list.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { FilterButtons, createFilter, textAndDateFilters } from '../../../components/filters/filter-buttons.component';
import { ListContent } from '../../../components/lists/list-content.component';
import { pagedList } from '../../../components/lists/paged-list';
import { PageHeader } from '../../../components/page/page-header.component';
import { NavService } from '../../../core/navigation/nav.service';
import type { SearchFilter } from '../../../core/requests/api.service';
import { whenChanged } from '../../../core/requests/record-changes';
import { ionDateFormate } from '../../../core/texts/times';
import { RowOf } from '../../../directives/row-of.directive';
import { StatePipe } from '../../../pipes/state.pipe';
import { formartPatrolName, type PatrolPlan } from '../patrol';
import { PlanningService } from '../planning/planning.service';

/**
 * Expresses the filter's progress choice through the number of open tasks. A plan with 3 open
 * tasks matches `NEW`, even if others are done, and it matches `CHECKED` only when that number is
 * 0.
 */
const PROGRESS_FILTERS: Record<string, SearchFilter[]> = {
  NEW: [{ name: 'unchecked', op: '>', value: 0 }],
  CHECKED: [{ name: 'unchecked', op: '=', value: 0 }],
};

/** The released plans of a cycle in the selected school, with their progress. */
@Component({
  selector: 'app-patrol-plans-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [FilterButtons, ListContent, PageHeader, RowOf, StatePipe],
  template: `
    <ion-header [heading]="(type().toUpperCase() | state) ?? ''"><app-filter-buttons [filter]="filter" /></ion-header>
    <ion-content list>
      <ng-template [rowOf]="list" let-plan>
        <button class="card opened" (click)="open(plan)">
          <strong class="head">{{ plan.name }}</strong>
          @if (plan.patrolType === 'SECURITY') {
            <span>{{ indicators(plan) }}</span>
          }
          <span>任务时间: {{ period(plan) }}</span>
          <span>巡查类型: {{ plan.patrolType | state }}</span>
          <span>
            {{ plan.checked }}已巡查&nbsp;&nbsp;
            <b [class.open]="plan.unchecked">{{ plan.unchecked }}未巡查</b>
          </span>
          <span>发布者：{{ plan.creator?.name || plan.updateBy }}</span>
        </button>
      </ng-template>
    </ion-content>
  `,
  styleUrl: './row.css',
  styles: `
    b {
      font-weight: 400;
    }
    .open {
      color: var(--orange);
    }
  `,
})
export class PatrolPlansPage {
  readonly type = input('DAY');

  private readonly nav = inject(NavService);
  private readonly planning = inject(PlanningService);

  protected readonly filter = createFilter(() => 'patrolTask');
  /**
   * Without a form there are no conditions. With `patrolType` 'AREA' and `activeState` 'NEW', the
   * result holds the text and date filters, then `patrolType` = 'AREA', then `unchecked` > 0. An
   * `activeState` that is missing from `PROGRESS_FILTERS` adds nothing.
   */
  private readonly conditions = computed((): SearchFilter[] => {
    const form = this.filter.form();
    if (!form) return [];
    const kind: SearchFilter = { name: 'patrolType', op: '=', value: form.patrolType };
    return [
      ...textAndDateFilters(form, 'name', 'startDate'),
      kind,
      ...(PROGRESS_FILTERS[form.activeState ?? ''] ?? []),
    ];
  });
  /**
   * Both values are read in the first function, so a change of the cycle or the filter loads the
   * list anew.
   */
  protected readonly list = pagedList(
    () => ({ type: this.type(), conditions: this.conditions() }),
    ({ type, conditions }, page) => this.planning.plans(type, conditions, page),
  );

  constructor() {
    // Unlike `PatrolListPage`, this ignores `isNew`, so edited and new records cause the same
    // reload.
    whenChanged(
      () => 'patrol',
      () => void this.list.reload(),
    );
  }

  /**
   * The template calls this only for plans of the type 'SECURITY'.
   */
  protected indicators({ patrolSecurity }: PatrolPlan): string {
    return formartPatrolName(patrolSecurity);
  }

  /** Monthly plans show months, because their `endDate` is the first day of the last month. */
  protected period({ type, startDate, endDate }: PatrolPlan): string {
    // A monthly plan from 2026-01-01 to 2026-03-01 gives "2026/01 - 2026/03". With days, it would
    // seem to end on the first of March. A weekly plan keeps its days, such as "2026/01/05 -
    // 2026/01/11".
    const format = type === 'MONTH' ? 'yyyy/MM' : 'yyyy/MM/dd';
    return [startDate, endDate].map((date) => ionDateFormate(date, format)).join(' - ');
  }

  protected open({ id }: PatrolPlan): void {
    // `patrolOverviewId` limits the next page to this plan, and `school: true` asks for all its
    // tasks instead of the user's own.
    void this.nav.push('PatrolListPage', { type: this.type(), school: true, patrolOverviewId: id });
  }
}
