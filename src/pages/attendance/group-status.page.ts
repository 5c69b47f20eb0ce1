/*
 * Lists the persons behind one count, which arrives in `viewData` together with its group and
 * period. These select the entries to load once; for a month, the entries are then grouped by day,
 * and the chosen `day` filters the rows and marks the calendar without another request. A tap on a
 * row gathers the person's data from the entry and passes it on to that person's page.
 */
import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject, input, linkedSignal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { Month, type DayState } from '../../components/calendar/month.component';
import { WeekHeads } from '../../components/calendar/week-heads.component';
import { RowWindow } from '../../components/lists/row-window.component';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { Avatar } from '../../components/rows/avatar.component';
import { preloadPages } from '../../core/navigation/load-ahead';
import { NavService } from '../../core/navigation/nav.service';
import { groupBy } from '../../core/texts/group-by';
import { convertToDate, fixDate, type PickerTime } from '../../core/texts/times';
import { AttendanceService, STATUS, type Entry, type TappedPerson } from './attendance.service';
import { kindOf } from './group-kinds';

/** The count that the user tapped on `GroupSummaryPage`. */
interface TappedCount {
  /**
   * Decides which of `date` and `month` applies. Both are present, but the other one is ignored
   * here.
   */
  view: 'day' | 'month';
  date: PickerTime;
  month: PickerTime;
  title: string;
  classId: string;
  className: string;
  /**
   * Shown as the total unless a day is chosen in the calendar; then the number of entries on that
   * day is shown.
   */
  count: number;
  /** A value of `STATUS`, as text. */
  type: string;
}

/** The persons behind a count. For a month, a calendar filters them by day. */
@Component({
  selector: 'app-group-status-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Avatar, DatePipe, IonContent, LoadStateComponent, Month, PageHeader, RowWindow, WeekHeads],
  template: `
    @let tapped = viewData();
    <ion-header [heading]="tapped.title + '详情'" />
    <ion-content>
      @if (!entries.data()) {
        <app-load-state [of]="entries" />
      } @else {
        @if (tapped.view === 'month') {
          <div class="card padded">
            <app-week-heads />
            <app-month [month]="month()" [stateOf]="stateOf()" (picked)="pick($event)" />
          </div>
          <p class="line">
            <span>{{ day().replaceAll('-', '/') }}{{ tapped.title }}人员</span>
            <span>{{ day() ? shownEntries().length : tapped.count }}人次</span>
          </p>
        } @else {
          <p class="line">{{ tapped.title }}人员：{{ tapped.count }}人次</p>
        }
        <app-row-window [rows]="shownEntries()" [height]="72" [template]="row" />
      }
      <ng-template #row let-entry>
        @let person = entry[personField()];
        <button class="row opens" (click)="open(entry)">
          <app-avatar [src]="person?.photo" />
          <span class="grow">
            <strong class="cut">{{ person?.name }}</strong>
            <span class="soft small cut">{{ tapped.className }}</span>
          </span>
          <span class="when">
            {{ entry.attendanceTime }}{{ entry.attendanceTime && !isLeave() ? ' 打卡' : '' }}
            <span class="soft small">
              @if (tapped.view === 'month' && !day()) {
                {{ entry.attendanceDate | date: 'MM/dd' }}
              }
              {{ tapped.title }}
            </span>
          </span>
        </button>
      </ng-template>
    </ion-content>
  `,
  styles: `
    .line {
      display: flex;
      justify-content: space-between;
      padding: 4px var(--edge) 8px;
      color: var(--text-soft);
    }
    .row {
      background: var(--surface);
    }
    .row::after {
      margin-inline-start: 0;
    }
    strong,
    .when > span,
    .grow > span {
      display: block;
    }
    .when {
      text-align: end;
    }
  `,
})
export class GroupStatusPage {
  readonly kind = input.required({ transform: kindOf });
  readonly viewData = input.required<TappedCount>();

  private readonly attendance = inject(AttendanceService);
  private readonly nav = inject(NavService);

  /**
   * Cuts the text to the length that the request needs: a text starting with 2024-03-05 gives
   * "2024-03-05" for a day and "2024-03" for a month. `AttendanceService` tells the two apart by
   * this length.
   */
  private readonly period = computed(() => {
    const { view, date, month } = this.viewData();
    return view === 'day' ? date.slice(0, 10) : month.slice(0, 7);
  });
  /**
   * For leave, the service asks at another path and converts each leave to an entry, so the code
   * below can treat all entries alike.
   */
  protected readonly entries = loaded(this.viewData, ({ classId, type }) =>
    this.attendance.entries(this.kind(), { period: this.period(), orgId: classId }, type),
  );
  /**
   * An entry holds its person in one of two fields, depending on the kind of group. The template
   * and `open` both choose the field through this.
   */
  protected readonly personField = computed(() => (this.kind().type === '0' ? 'students' : 'staffs'));
  /**
   * Leave has a span such as "08:00 - 17:30" in place of a punch time, so the template omits the
   * word for punching after it.
   */
  protected readonly isLeave = computed(() => this.viewData().type === `${STATUS.leave}`);

  /**
   * The first day of the month, as a full date is needed: "2024-03" becomes "2024-03-01" before it
   * goes to `fixDate`.
   */
  protected readonly month = computed(() => fixDate(`${this.period().slice(0, 7)}-01`));
  /** Selected day of the month, "yyyy-MM-dd". Empty for the whole month. */
  protected readonly day = linkedSignal({ source: this.viewData, computation: () => '' });
  /**
   * Leave is filed under its first day only, because `leaveEntry` gives it that date. Leave from
   * March 1 to March 4 adds to the count of March 1 and to no other day.
   */
  private readonly byDay = computed(() => groupBy(this.entries.data() ?? [], ({ attendanceDate }) => attendanceDate));
  /**
   * A chosen day that isn't in the map gives an empty list, not the whole month.
   */
  protected readonly shownEntries = computed(() =>
    this.day() ? (this.byDay().get(this.day()) ?? []) : (this.entries.data() ?? []),
  );
  /**
   * Both signals are read outside the returned function, so this computed depends on them and
   * yields a new function when either changes. The calendar thereby gets a changed input and can
   * update its days.
   */
  protected readonly stateOf = computed(() => {
    const byDay = this.byDay();
    const chosen = this.day();
    return (time: number): DayState => {
      const day = convertToDate(time);
      // Undefined for a day without entries, which disables the day and leaves it without a note.
      const count = byDay.get(day)?.length;
      return { chosen: day === chosen, disabled: !count, note: count, unit: '人次' };
    };
  });

  constructor() {
    preloadPages(() => ['AttendancePunchPersonalPage']);
  }

  protected pick(time: number): void {
    const day = convertToDate(time);
    // A second tap on the chosen day clears the choice and brings back the whole month.
    this.day.update((chosen) => (chosen === day ? '' : day));
  }

  protected open(entry: Entry): void {
    // The defaults cover an entry without a person, since `TappedPerson` requires texts for the id
    // and the name.
    const { userId = '', name = '', photo } = entry[this.personField()] ?? {};
    const { className, classId } = this.viewData();
    const userData: TappedPerson = {
      domainUserId: userId,
      name,
      profile: { avatar: photo },
      className,
      signTime: entry.attendanceDate,
      orgId: classId,
      bindType: this.kind().type,
    };
    void this.nav.push('AttendancePunchPersonalPage', { userData });
  }
}
