/*
 * Loads the patrols of a month and marks their days in a calendar, where a tap opens the patrol.
 * Everything derives from `picked`: it yields the month, the month is the key of the request, and
 * the reply is grouped by day both for the marks and for `open`.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { Month, type DayState } from '../../components/calendar/month.component';
import { WeekHeads } from '../../components/calendar/week-heads.component';
import { DateField } from '../../components/fields/date-field.component';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { closeWhenRefused, loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { preloadPages } from '../../core/navigation/load-ahead';
import { NavService } from '../../core/navigation/nav.service';
import { whenChanged } from '../../core/requests/record-changes';
import { groupBy } from '../../core/texts/group-by';
import { convertToDate, fixDate, toPicker } from '../../core/texts/times';
import { POLICE_SIGNIN, PoliceService, pageFor } from './police.service';

/** Calendar of the days on which the officer has patrolled the school. */
@Component({
  selector: 'app-sign-months-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DateField, IonContent, LoadStateComponent, Month, PageHeader, WeekHeads],
  template: `
    <ion-header heading="巡查记录" />
    <ion-content>
      <div class="card">
        <app-date-field
          class="row unfolds"
          kind="month"
          format="yyyy 年 MM 月"
          label="月份"
          required
          [(value)]="picked"
        />
        <div class="days">
          <app-week-heads />
          <app-month sixWeeks [month]="first()" [stateOf]="stateOf()" (picked)="open($event)" />
        </div>
      </div>
      @if (!signs.data()) {
        <app-load-state [of]="signs" />
      }
    </ion-content>
  `,
  styles: `
    .row {
      font-weight: 600;
    }
    .days {
      padding: 0 8px 8px;
    }
    app-load-state {
      padding: var(--gap);
    }
  `,
})
export class SignMonthsPage {
  private readonly nav = inject(NavService);
  private readonly police = inject(PoliceService);

  protected readonly picked = signal(toPicker());
  /**
   * Cuts "2026-12-31" down to "2026-12". Picking another day of the same month gives an equal
   * value, so nothing is loaded again.
   */
  private readonly month = computed(() => this.picked().slice(0, 7));
  /**
   * The calendar takes a date, so the month is represented by its first day.
   */
  protected readonly first = computed(() => fixDate(`${this.month()}-01`));
  protected readonly signs = loaded(this.month, (month) => this.police.ofMonth(month));
  /** The sign-ins by day. If a day has several, a tap opens the first one in the reply. */
  private readonly byDay = computed(() =>
    groupBy(this.signs.data() ?? [], ({ signDate = '' }) => signDate.slice(0, 10)),
  );
  /**
   * Returns a new function for each new grouping, which tells the calendar to ask for the states
   * again. While a month is loading without data, the grouping is empty and all days are disabled.
   */
  protected readonly stateOf = computed(() => {
    const byDay = this.byDay();
    return (day: number): DayState => {
      // `convertToDate` must write days like the keys of `byDay`, the first ten characters of
      // `signDate`, such as "2026-12-31".
      const chosen = byDay.has(convertToDate(day));
      return { chosen, disabled: !chosen };
    };
  });

  constructor() {
    closeWhenRefused(this.signs);
    preloadPages(() => ['PoliceSigninDetailPage', 'PoliceSigninAddPage']);
    // A sign-off changes which page a day opens, so the month is read again after each published
    // change.
    whenChanged(
      () => POLICE_SIGNIN,
      () => void this.signs.reload(),
    );
  }

  /**
   * A day without a patrol yields an empty list, so `sign` is undefined and nothing opens.
   * Otherwise, `pageFor` picks the form or the details.
   */
  protected open(day: number): void {
    const [sign] = this.byDay().get(convertToDate(day)) ?? [];
    if (sign) void this.nav.push(pageFor(sign), { id: sign.id });
  }
}
