/*
 * Shows a paged list of one kind of record, narrowed by scope, state tab and filter form. The
 * `kind` input drives the rest: the scopes come from it and the tabs from the selected scope, and
 * both selections return to a default when their source changes. The first function of `list`
 * gathers these signals into a query, and the second sends it through `RecordService`. A change to
 * a record of this kind reloads the list.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, linkedSignal } from '@angular/core';
import { FilterButtons, createFilter, textAndDateFilters } from '../../components/filters/filter-buttons.component';
import { ListContent } from '../../components/lists/list-content.component';
import { pagedList } from '../../components/lists/paged-list';
import { PageHeader } from '../../components/page/page-header.component';
import { ScanButton } from '../../components/page/scan-button.component';
import { Tabs } from '../../components/page/tabs.component';
import { reportRowHeight } from '../../components/rows/report-row.component';
import { hasAnyRight } from '../../core/account/rights';
import { NavService } from '../../core/navigation/nav.service';
import { ProfileService } from '../../core/profile.service';
import type { SearchFilter } from '../../core/requests/api.service';
import { whenChanged } from '../../core/requests/record-changes';
import { RowOf } from '../../directives/row-of.directive';
import { kindOf } from './kinds';
import { RecordRow } from './record-row.component';
import { RecordService, type SchoolRecord } from './record.service';
import { ReportButtons } from './report-buttons.component';
import { reporting } from './reporting';

/** Without states, the filter has no value, and services ignore it. */
const stateFilter = (states: readonly string[]): SearchFilter =>
  states.length > 1 ? { name: 'state', op: 'in', value: states } : { name: 'state', op: '=', value: states[0] ?? null };

/** All records of the selected school, or only the user's. */
@Component({
  selector: 'app-record-list-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [FilterButtons, ListContent, PageHeader, RecordRow, ReportButtons, RowOf, ScanButton, Tabs],
  templateUrl: './record-list.page.html',
  styles: `
    div {
      display: flex;
      flex-wrap: wrap;
    }
    app-filter-buttons {
      margin-inline-end: var(--gap);
    }
    .states {
      order: -1;
    }
    /* Gives the state tabs a line of their own below other tabs. */
    app-tabs ~ .states {
      flex-basis: 100%;
      order: 0;
      font-size: var(--small);
    }
  `,
})
export class RecordListPage {
  /**
   * The page presets give a name such as 'danger', and `kindOf` turns it into the kind object that
   * the code here reads.
   */
  readonly kind = input.required({ transform: kindOf });

  private readonly nav = inject(NavService);
  private readonly profile = inject(ProfileService);
  private readonly records = inject(RecordService);

  /**
   * The rights are passed as a function because a required input has no value while fields are
   * initialised. Reading `kind()` directly at this point would throw.
   */
  private readonly oversees = hasAnyRight(() => this.kind().oversight);
  /** The scopes to choose from. With `oversight`, there is only one, which depends on the user's rights. */
  protected readonly scopes = computed(() => {
    // With `oversight`, index 1 is for users who hold such a right and index 0 for the others.
    // Such a kind needs two scopes, or the result would be `[undefined]`.
    const { scopes, oversight } = this.kind();
    return oversight ? [scopes[this.oversees() ? 1 : 0]] : scopes;
  });
  /** Users who see only their own records need no filter. */
  protected readonly hasFilter = computed(() => this.scopes().length > 1 || !this.scope().mine);
  /**
   * Can be set by the user, but returns to the first scope when `scopes` changes. `hasFilter`
   * above may refer to it because a computed runs only when it is read.
   */
  protected readonly scope = linkedSignal(() => this.scopes()[0]!);
  private readonly tabs = computed(() => this.scope().tabs);
  /**
   * Starts at the second tab, and returns there when another scope brings other tabs. Each scope
   * therefore needs at least two tabs, as the `!` checks nothing at run time.
   */
  protected readonly tab = linkedSignal(() => this.tabs()[1]!);
  protected readonly filter = createFilter(() => this.kind().filter);
  protected readonly rowHeight = reportRowHeight(false);
  protected readonly memberId = computed(() => this.profile.currentRet()?.domainUserId ?? '');

  /**
   * Empty if the user has no filter or the form has no value. Otherwise the area condition is
   * added whatever the form holds, and the device condition only for kinds about devices.
   */
  private readonly conditions = computed((): SearchFilter[] => {
    const form = this.hasFilter() && this.filter.form();
    if (!form) return [];
    return [
      ...textAndDateFilters(form, 'description', 'createTime'),
      { name: 'areaId', op: '=', value: form.areaId },
      ...(this.kind().isAboutDevices ? [{ name: 'deviceId', op: '=' as const, value: form.equipmentId }] : []),
    ];
  });

  /**
   * A tab with the single state CREATED is searched with `=`, and one with CREATED and RESOLVED
   * with `in`.
   */
  protected readonly list = pagedList(
    () => {
      const scope = this.scope();
      const tab = this.tab();
      const member = this.memberId();
      // Both the scope and the tab must ask for it. The member id is spread in last, so it
      // replaces a value that `ownFilter` may already have.
      const own = scope.mine && tab.ownFilter ? [{ ...tab.ownFilter, value: member }] : [];
      return { scope, filters: [stateFilter(tab.states), ...own, ...this.conditions()] };
    },
    ({ scope, filters }, page) => this.records.search(this.kind(), scope, filters, page),
  );
  protected readonly reporting = reporting(this.kind);

  constructor() {
    whenChanged(
      () => this.kind().id,
      ({ isNew }) => void this.list.reload(!isNew),
    );
  }

  protected open({ id }: SchoolRecord): void {
    // A scope can name its own detail page. Otherwise the name is built, so the prefix 'Repair'
    // gives 'RepairDetailPage', which must be a key of `RECORD_PAGES`.
    void this.nav.push(this.scope().detail ?? `${this.kind().pagePrefix}DetailPage`, { id });
  }
}
