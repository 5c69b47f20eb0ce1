/*
 * Lists the to-dos of one kind across the user's schools, with a count for each tab. The selected
 * tab's states feed the paged list, while `count` asks for the totals of all tabs separately. A
 * changed record refreshes both, and showing the page again refreshes the counts. Opening a row
 * first switches the profile to the record's school and then navigates.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { ListContent } from '../../components/lists/list-content.component';
import { pagedList } from '../../components/lists/paged-list';
import { PageHeader } from '../../components/page/page-header.component';
import { ScanButton } from '../../components/page/scan-button.component';
import { Tabs } from '../../components/page/tabs.component';
import { reportRowHeight } from '../../components/rows/report-row.component';
import { roleOf } from '../../core/features/features';
import { NavService } from '../../core/navigation/nav.service';
import { ProfileService } from '../../core/profile.service';
import { whenShownOrChanged, whenChanged } from '../../core/requests/record-changes';
import { RowOf } from '../../directives/row-of.directive';
import { kindOf } from './kinds';
import { RecordRow } from './record-row.component';
import { RecordService, type SchoolRecord } from './record.service';
import { ReportButtons } from './report-buttons.component';
import { reporting } from './reporting';

/** The user's to-dos in all schools. */
@Component({
  selector: 'app-record-todo-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ListContent, PageHeader, RecordRow, ReportButtons, RowOf, ScanButton, Tabs],
  templateUrl: './record-todo.page.html',
})
export class RecordTodoPage {
  readonly kind = input.required({ transform: kindOf });
  /** Whether rows open the form for all remaining stages. */
  readonly isQuick = input(false);

  private readonly nav = inject(NavService);
  private readonly profile = inject(ProfileService);
  private readonly records = inject(RecordService);

  /**
   * Starts at the first tab and returns there when the kind changes.
   */
  protected readonly tab = linkedSignal(() => this.kind().todoTabs[0]!);
  protected readonly counts = signal<readonly number[]>([]);
  protected readonly list = pagedList(
    () => this.tab().states,
    (states, page) => this.records.todo(this.kind(), states, page),
  );
  protected readonly reporting = reporting(this.kind);
  protected readonly isOneSchool = this.profile.isOneSchool;
  /**
   * Reserves space for the school line unless the user has just one school. The rows' `showSchool`
   * must agree with this.
   */
  protected readonly rowHeight = computed(() => reportRowHeight(!this.isOneSchool()));
  /**
   * The to-dos span several schools and the user has a member id in each relation, so `mayCancel`
   * needs the whole list to recognise the user's own records.
   */
  protected readonly memberIds = computed(() => this.profile.relationArr().map(({ domainUserId }) => domainUserId));

  constructor() {
    whenShownOrChanged(
      () => this.kind().id,
      () => void this.count(),
    );
    whenChanged(
      () => this.kind().id,
      ({ isNew }) => void this.list.reload(!isNew),
    );
  }

  protected async open({ id, domain }: SchoolRecord): Promise<void> {
    // The record can belong to a school other than the current one, so the switch must finish
    // before the detail page opens. If it fails with an error, no page opens.
    await this.profile.changeDomain(domain, roleOf(this.kind().id));
    const { pagePrefix, quick } = this.kind();
    // A kind without `quick` opens its ordinary detail page even if `isQuick` is set. For repairs,
    // the two names are 'RepairDetailQuickPage' and 'RepairDetailPage'.
    await this.nav.push(this.isQuick() && quick ? `${quick.pagePrefix}DetailQuickPage` : `${pagePrefix}DetailPage`, {
      id,
    });
  }

  protected async reload(): Promise<void> {
    await Promise.all([this.list.reload(), this.count()]);
  }

  private async count(): Promise<void> {
    const totals = await Promise.all(
      this.kind().todoTabs.map(({ states }) => this.records.countTodo(this.kind(), states)),
    );
    // A failed request gives an undefined total, and the tab then keeps its last count, or 0 if it
    // has none. Totals of 3 and undefined after counts of 2 and 5 give 3 and 5.
    this.counts.update((counts) => totals.map((total, tab) => total ?? counts[tab] ?? 0));
  }
}
