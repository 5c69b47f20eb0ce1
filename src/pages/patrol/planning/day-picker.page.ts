/*
 * Offers the months from the current one onwards in an endless list and closes with the chosen
 * days. Taps change `picked`; `counted` is derived from it by leaving out avoided days, and the
 * header, the confirm button and the result use `counted`. For a weekly plan, the list holds only
 * the first and last day of the span, otherwise each single day. Days are local midnights compared
 * by value, so inputs and holidays must be exact midnights too.
 */
import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  computed,
  inject,
  input,
  linkedSignal,
  signal,
} from '@angular/core';
import { Month, type DayState } from '../../../components/calendar/month.component';
import { WeekHeads } from '../../../components/calendar/week-heads.component';
import { ListContent } from '../../../components/lists/list-content.component';
import { pagedList } from '../../../components/lists/paged-list';
import { PageHeader } from '../../../components/page/page-header.component';
import { UtilService } from '../../../core/dialogs/util.service';
import { Page } from '../../../core/navigation/page';
import { firstOfMonth, ionDateFormate, midnight } from '../../../core/texts/times';
import { RowOf } from '../../../directives/row-of.directive';
import { dayText, type PatrolCycle } from '../patrol';
import { PlanningService } from './planning.service';
import { countPatrols, daysBetween, toggleDate } from './schedule';

/**
 * `getDay` returns 0 for Sunday and 6 for Saturday, the only values from 0 to 6 that 6 divides. It
 * uses local time, as do the midnights.
 */
const isWeekend = (day: number) => new Date(day).getDay() % 6 === 0;
/** Scrolling loads one more month at a time. */
const INITIAL_MONTHS = 4;

/** Modal page to choose the days of a plan or, if weekly, its first and last day. */
@Component({
  selector: 'app-day-picker-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ListContent, Month, PageHeader, RowOf, WeekHeads],
  template: `
    <ion-header heading="选择日期">
      <button class="link" [disabled]="!complete()" (click)="page.close([...counted()])">确定</button>
      <div below>
        <div class="span">
          <span>
            <small class="soft">开始日期</small>
            {{ textAt(0) }}
          </span>
          <strong>{{ count() }}{{ weekly() ? '周' : '天' }}</strong>
          <span>
            <small class="soft">结束日期</small>
            {{ textAt(-1) }}
          </span>
        </div>
        @if (!weekly()) {
          <div class="avoid">
            <label><input type="checkbox" [checked]="noWeekends()" (change)="toggle(noWeekends)" />规避周末</label>
            <label><input type="checkbox" [checked]="noHolidays()" (change)="toggle(noHolidays)" />规避节假日</label>
          </div>
        }
        <app-week-heads />
      </div>
    </ion-header>
    <ion-content list>
      <ng-template [rowOf]="months" let-month>
        <h2>{{ title(month) }}</h2>
        <app-month [month]="month" [stateOf]="stateOf" (picked)="select($event)" />
      </ng-template>
    </ion-content>
  `,
  styles: `
    .span,
    .avoid {
      display: flex;
      align-items: end;
      justify-content: space-between;
      padding: 0 var(--edge);
    }
    .span {
      padding-top: 8px;
    }
    .span span {
      display: grid;
      min-width: 96px;
    }
    .avoid {
      justify-content: space-evenly;
    }
    label {
      display: flex;
      align-items: center;
      gap: 8px;
      min-height: var(--touch);
    }
    app-week-heads,
    app-month {
      padding: 0 8px;
    }
    h2 {
      padding: 20px var(--edge) 8px;
    }
  `,
})
export class DayPickerPage {
  readonly page = inject<Page<number[]>>(Page);
  readonly type = input<PatrolCycle>('DAY');
  /** The days chosen so far. */
  readonly checkList = input<readonly number[]>([]);

  private readonly planning = inject(PlanningService);
  private readonly util = inject(UtilService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly holidays = signal<ReadonlySet<number>>(new Set());
  private readonly today = midnight();

  protected readonly months = pagedList(
    () => undefined,
    async (_, page) => {
      // Waiting here means that the first months appear with their holidays already marked. Later
      // pages use the same set.
      if (!page) await this.loadHolidays();
      // Page 0 covers the months 0 to 3 from now. Page 1 then starts at 4 + 1 - 1 = 4 and page 2
      // at 5, so no month is repeated or skipped.
      const first = page ? INITIAL_MONTHS + page - 1 : 0;
      const rows = Array.from({ length: page ? 1 : INITIAL_MONTHS }, (_, index) =>
        firstOfMonth(this.today, first + index),
      );
      // Months have no end, so no number of loaded rows reaches the total.
      return { ok: true, data: { rows, total: Infinity } };
    },
  );

  /**
   * The checkboxes are hidden for weekly plans, so nothing is avoided there and `counted` equals
   * `picked`.
   */
  protected readonly weekly = computed(() => this.type() === 'WEEK');
  protected readonly noWeekends = signal(false);
  protected readonly noHolidays = signal(false);
  private readonly picked = linkedSignal(() => this.checkList());
  /** The picked days, except avoided weekends and holidays. `picked` keeps all days, in case a checkbox is cleared. */
  protected readonly counted = computed(() => this.picked().filter((day) => !this.isAvoided(day)));
  protected readonly count = computed(() => countPatrols(this.type(), this.counted()));
  /**
   * A weekly plan needs both ends of its span, other plans at least one day that isn't avoided.
   */
  protected readonly complete = computed(() => this.counted().length > (this.weekly() ? 1 : 0));

  /**
   * An arrow function, because the template hands it to the calendar as a value and it still needs
   * `this`.
   */
  protected readonly stateOf = (day: number): DayState => {
    // With one picked day, the span is that day alone. With none, both ends are 0, which matches
    // no day on offer.
    const [first = 0, last = first] = this.picked();
    // Uses `picked` and not `counted`, so an avoided day still shows as chosen, but disabled.
    const chosen = this.weekly() ? day >= first && day <= last : this.picked().includes(day);
    return { chosen, disabled: this.isDisabled(day), note: this.holidays().has(day) ? '休' : '' };
  };

  protected title(month: number): string {
    return ionDateFormate(month, 'yyyy年M月');
  }

  protected textAt(index: number): string {
    // Index 0 is the first day and -1 the last. With a single day, both texts are the same.
    const day = this.counted().at(index);
    return day ? dayText(day) : '请选择';
  }

  /**
   * Takes the signal itself, so one method serves both checkboxes.
   */
  protected toggle(avoided: typeof this.noWeekends): void {
    avoided.update((on) => !on);
  }

  protected select(day: number): void {
    this.picked.update((picked) => {
      // The second tap completes the span, in either order, and a third starts a new one. Tapping
      // the same day twice gives a span of one day. The comparison function is needed because
      // `sort` compares numbers as text by default.
      if (this.weekly()) return picked.length === 1 ? [...picked, day].sort((a, b) => a - b) : [day];
      // Avoided days are left out when a range is filled in, so they aren't in `picked` either,
      // and clearing the checkbox later doesn't add them.
      return toggleDate(picked, day, (from, to) => daysBetween(from, to).filter((each) => !this.isAvoided(each)));
    });
  }

  private isAvoided(day: number): boolean {
    return (this.noWeekends() && isWeekend(day)) || (this.noHolidays() && this.holidays().has(day));
  }

  private isDisabled(day: number): boolean {
    // Today itself can still be chosen.
    return day < this.today || this.isAvoided(day);
  }

  /** A failure doesn't block the page. */
  private async loadHolidays(): Promise<void> {
    const reply = await this.planning.holidays();
    if (reply.ok) this.holidays.set(reply.data);
    else if (!this.destroyRef.destroyed) this.util.presentLoadFailure(reply.message);
  }
}
