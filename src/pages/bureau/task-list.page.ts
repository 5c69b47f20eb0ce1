/*
 * Lists inspections page by page, either those of one school filtered by tab or the user's to-dos.
 * The chosen tab supplies the state that `list` searches for, and the first page of a search also
 * refreshes the numbers on the tabs. Opening a row leads to the inspection's own page, after a
 * change of school if the row is a to-do.
 */
import { ChangeDetectionStrategy, Component, inject, input, signal } from '@angular/core';
import { ListContent } from '../../components/lists/list-content.component';
import { pagedList } from '../../components/lists/paged-list';
import { PageHeader } from '../../components/page/page-header.component';
import { Tabs } from '../../components/page/tabs.component';
import { roleOf } from '../../core/features/features';
import { NavService } from '../../core/navigation/nav.service';
import { ProfileService } from '../../core/profile.service';
import { whenChanged } from '../../core/requests/record-changes';
import { RowOf } from '../../directives/row-of.directive';
import { BureauService, type CheckMainTask, type TaskCounts } from './bureau.service';
import { TASK_HEIGHT, TaskRow } from './task-row.component';

/**
 * The first tab has no state and so doesn't filter. The order matters: `counts` is matched to the
 * tabs by position, and the first tab is chosen at the start.
 */
const TABS: readonly { label: string; state?: string }[] = [
  { label: '全部' },
  { label: '待参与', state: 'WAIT' },
  { label: '已参与', state: 'JOIN' },
  { label: '被退回', state: 'RETURN' },
  { label: '已提报', state: 'REPORTED' },
  { label: '已完成', state: 'FINISH' },
];

/** The inspections of the selected school or, with `todo`, the user's to-dos from all schools. */
@Component({
  selector: 'app-task-list-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ListContent, PageHeader, RowOf, Tabs, TaskRow],
  template: `
    <ion-header heading="教育局检查表">
      @if (!todo()) {
        <app-tabs below [tabs]="tabs" [counts]="counts()" [(chosen)]="tab" (reselected)="list.reload()" />
      }
    </ion-header>
    <ion-content list empty="没有数据" [rowHeight]="rowHeight">
      <ng-template [rowOf]="list" let-task>
        <app-task-row [task]="task" (opened)="open(task, $event)" />
      </ng-template>
    </ion-content>
  `,
})
export class TaskListPage {
  readonly todo = input(false);

  private readonly bureau = inject(BureauService);
  private readonly nav = inject(NavService);
  private readonly profile = inject(ProfileService);

  protected readonly tabs = TABS;
  protected readonly tab = signal(TABS[0]!);
  protected readonly counts = signal<readonly number[]>([]);
  protected readonly rowHeight = TASK_HEIGHT;
  protected readonly list = pagedList(
    () => this.tab().state,
    (state, page) => {
      if (this.todo()) return this.bureau.todo(page);
      // Once per reload is enough, so later pages skip it. Not awaited, so the rows don't wait for
      // the numbers.
      if (page === 0) void this.count();
      return this.bureau.search(state, page);
    },
  );

  constructor() {
    whenChanged(
      () => 'bureau',
      ({ isNew }) => void this.list.reload(!isNew),
    );
  }

  protected async open({ id, domain }: CheckMainTask, readOnly: boolean): Promise<void> {
    // To-dos may belong to another school, so the school must be switched before the next page
    // opens.
    if (this.todo()) await this.profile.changeDomain(domain, roleOf('bureau'));
    await this.nav.push('BureauTaskPage', { id, readOnly });
  }

  private async count(): Promise<void> {
    const reply = await this.bureau.counts();
    // A failed reply keeps the old numbers. For example, WAIT 3 and RETURN 1 give [0, 3, 0, 1, 0,
    // 0], as states without a number, and the first tab, count as 0.
    if (reply.ok) this.counts.set(TABS.map(({ state }) => reply.data?.[state as keyof TaskCounts] ?? 0));
  }
}
