import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject, input, linkedSignal } from '@angular/core';
import { DateField } from '../../components/fields/date-field.component';
import { ThumbnailComponent } from '../../components/media/thumbnail.component';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { closeWhenRefused, loaded } from '../../components/page/loaded';
import { Named } from '../../components/rows/named.component';
import { preloadPages } from '../../core/navigation/load-ahead';
import { NavService } from '../../core/navigation/nav.service';
import { ProfileService } from '../../core/profile.service';
import { NO_RIGHT } from '../../core/requests/http.service';
import { AttendanceType } from '../../core/texts/code-tables';
import { toPicker } from '../../core/texts/times';
import { PERSONAL_LABELS, STATUS, type Entry } from './attendance.service';
import { withWeekday, type MonthKind, type MonthPerson } from './month-kinds';
import { MonthsService } from './months.service';
import { StateTag } from './state-tag.component';

/** One person's attendance in a month: the counts by status, and the entries of each day. */
@Component({
  selector: 'app-punch-month',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DateField, LoadStateComponent, Named, NgTemplateOutlet, StateTag, ThumbnailComponent],
  templateUrl: './punch-month.component.html',
  styleUrl: './punch-month.component.css',
})
export class PunchMonth {
  readonly kind = input.required<MonthKind>();
  readonly person = input.required<MonthPerson>();
  /** A day ("yyyy-MM-dd") in the month that is shown when the page opens. The default is today. */
  readonly day = input<string>();

  private readonly months = inject(MonthsService);
  private readonly nav = inject(NavService);
  private readonly profile = inject(ProfileService);

  protected readonly statuses = [STATUS.late, STATUS.early, STATUS.truant, STATUS.missing, STATUS.leave];
  protected readonly labels = PERSONAL_LABELS;
  protected readonly leave = STATUS.leave;
  protected readonly noRight = NO_RIGHT;
  protected readonly withWeekday = withWeekday;

  protected readonly allowed = computed(() => this.profile.checkPermission(this.kind().permission));
  protected readonly month = linkedSignal(() => (this.day() ? `${this.day()}T00:00:00.000Z` : toPicker()));
  /** Filters the entries. Reset when `month` changes. */
  protected readonly status = linkedSignal<string, number | undefined>({
    source: this.month,
    computation: () => undefined,
  });
  protected readonly monthData = loaded(
    () => ({ person: this.person(), month: this.month().slice(0, 7), status: this.status(), allowed: this.allowed() }),
    async ({ allowed, ...query }) =>
      allowed ? this.months.month(this.kind(), query) : { ok: false, refused: false, status: 0, message: NO_RIGHT },
  );
  /** Stays the same while another month is loading. */
  protected readonly place = linkedSignal<{ person: MonthPerson; found?: string }, string>({
    source: () => ({ person: this.person(), found: this.monthData.data()?.department }),
    computation: ({ person, found }, before) =>
      person.place || found || (before?.source.person === person ? before.value : ''),
  });

  constructor() {
    closeWhenRefused(this.monthData);
    preloadPages(() => ['AttendancePunchDetailPage']);
  }

  protected title({ attendanceType, attendanceStatus }: Entry): string {
    return attendanceStatus === STATUS.leave ? '请假' : (AttendanceType[attendanceType ?? -1] ?? '');
  }

  protected open(id: string): void {
    void this.nav.push('AttendancePunchDetailPage', { id });
  }
}
