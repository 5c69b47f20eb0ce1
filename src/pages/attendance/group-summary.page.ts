/*
 * Shows the attendance counts of one group for a day or a month and leads to the persons behind
 * each count. The permission decides whether groups are requested at all, the first followed group
 * is selected, and the group and period together determine which counts load. Tapping a count
 * passes this selection to the detail page. The follow page receives the loaded groups, and if it
 * reports a change, they load again.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { Choices, type Choice } from '../../components/fields/choices.component';
import { DateField } from '../../components/fields/date-field.component';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { Tabs } from '../../components/page/tabs.component';
import { preloadPages } from '../../core/navigation/load-ahead';
import { NavService } from '../../core/navigation/nav.service';
import { Page } from '../../core/navigation/page';
import { ProfileService } from '../../core/profile.service';
import type { Reply } from '../../core/requests/api.service';
import { NO_RIGHT } from '../../core/requests/http.service';
import { toPicker } from '../../core/texts/times';
import { AttendanceService, STATUS, STATUS_LABELS, type Groups } from './attendance.service';
import { Gauge } from './gauge.component';
import { kindOf } from './group-kinds';

const VIEWS: readonly Choice<'day' | 'month'>[] = [
  ['day', '日报'],
  ['month', '月报'],
];
const GAUGES = [
  { status: STATUS.late, colour: '#78aae9' },
  { status: STATUS.early, colour: '#f3cd78' },
  { status: STATUS.leave, colour: '#73dee8' },
  { status: STATUS.truant, colour: '#eb7979' },
];

/** Attendance of a followed class or department, on a day or in a month. */
@Component({
  selector: 'app-group-summary-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Choices, DateField, Gauge, IonContent, LoadStateComponent, PageHeader, Tabs],
  templateUrl: './group-summary.page.html',
  styles: `
    .period {
      display: flex;
      align-items: center;
      gap: var(--gap);
      padding: 8px var(--edge) 8px 8px;
    }
    .gauges {
      display: grid;
      grid-template-columns: 1fr 1fr;
      padding: 8px 0;
    }
    .gauges button {
      display: grid;
      justify-items: center;
      gap: 4px;
      padding: 12px 0;
    }
    .gauges span::after {
      content: '\\203a' / '';
      padding-inline-start: 6px;
      color: var(--text-soft);
    }
    app-date-field {
      color: var(--blue);
    }
  `,
})
export class GroupSummaryPage {
  readonly kind = input.required({ transform: kindOf });

  private readonly attendance = inject(AttendanceService);
  private readonly nav = inject(NavService);
  private readonly page = inject(Page);
  private readonly profile = inject(ProfileService);

  protected readonly noRight = NO_RIGHT;
  protected readonly views = VIEWS;
  protected readonly gauges = GAUGES;
  /**
   * Together with `GAUGES`, this holds each value of `STATUS` exactly once.
   */
  protected readonly listedStatuses = [STATUS.normal, STATUS.missing];
  protected readonly labels = STATUS_LABELS;

  protected readonly allowed = computed(() => this.profile.checkPermission(this.kind().permission));
  protected readonly groups = loaded(this.allowed, () => this.loadGroups());
  /**
   * Starts as the first followed group and returns to it when the groups load again, even if
   * another one was selected. Undefined if no group is followed.
   */
  protected readonly group = linkedSignal(() => this.groups.data()?.followed[0]);

  protected readonly view = signal<'day' | 'month'>('day');
  /**
   * Day and month are kept in separate signals, so switching the view doesn't lose the choice made
   * in the other.
   */
  protected readonly date = signal(toPicker());
  protected readonly month = signal(toPicker());
  /**
   * Depends only on the signal of the current view. Two times on the same day give the same text,
   * so neither changing the hour nor setting the hidden field loads the counts again.
   */
  private readonly period = computed(() =>
    this.view() === 'day' ? this.date().slice(0, 10) : this.month().slice(0, 7),
  );

  /**
   * Without a group no request is sent and the data stays undefined, unlike for a group whose
   * counts are all 0.
   */
  protected readonly counts = loaded(
    () => ({ group: this.group(), period: this.period() }),
    async ({ group, period }): Promise<Reply<Record<number, number> | undefined>> =>
      group ? this.attendance.counts(this.kind(), { orgId: group.id, period }) : { ok: true, data: undefined },
  );
  /**
   * The service fills in 0 for a status it got no count for, so the sum needs no check. With 30
   * normal, 2 late and 1 on leave it is 33, and until counts are loaded it is 0.
   */
  protected readonly total = computed(() => Object.values(this.counts.data() ?? {}).reduce((sum, one) => sum + one, 0));

  constructor() {
    // Passed as a function because a required input has no value yet while the constructor runs,
    // and reading `kind` directly here would throw.
    preloadPages(() => [
      `AttendancePunch${this.kind().page}DetailPage`,
      `AttendancePunch${this.kind().page}FollowPage`,
    ]);
  }

  protected async follow(groups: Groups): Promise<void> {
    // With `as const` the type is one of two page names instead of plain `string`.
    const page = `AttendancePunch${this.kind().page}FollowPage` as const;
    // The follow page's result is true once a follow or unfollow has succeeded. Otherwise the
    // groups, and with them the selected group, stay as they are.
    if (await this.nav.open(page, { groups })) await this.groups.reload();
  }

  protected open(status: number, count: number): void {
    const group = this.group();
    if (!group) return;
    // Must match `TappedCount` of the detail page. The status goes as text because that page
    // compares it as text and sends it as a request parameter.
    const viewData = {
      view: this.view(),
      date: this.date(),
      month: this.month(),
      title: STATUS_LABELS[status] ?? '',
      classId: group.id,
      className: group.label,
      count,
      type: `${status}`,
    };
    void this.nav.push(`AttendancePunch${this.kind().page}DetailPage`, { viewData });
  }

  private async loadGroups(): Promise<Reply<Groups>> {
    // Without the permission, the reply is a success without groups, so no request is made and no
    // group gets selected.
    if (!this.allowed()) return { ok: true, data: { followed: [], others: [] } };
    const reply = await this.attendance.groups(this.kind());
    // Only a refusal closes the page; after other failures it stays open. The reply is returned in
    // both cases, so `groups` still receives the failure.
    if (!reply.ok && reply.refused) this.page.closeSoon(undefined, 2000);
    return reply;
  }
}
