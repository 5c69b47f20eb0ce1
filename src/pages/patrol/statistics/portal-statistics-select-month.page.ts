/*
 * Lets the user pick a first and a last month on two year calendars and returns them as a range.
 * Both months are held as times, starting from `data`, and turned back into text on closing. The
 * order and length of the range are checked just on submit, so an unfinished choice may be out of
 * bounds meanwhile.
 */
import { ChangeDetectionStrategy, Component, inject, input, linkedSignal } from '@angular/core';
import type { DayState } from '../../../components/calendar/month.component';
import { Year } from '../../../components/calendar/year.component';
import { UtilService } from '../../../core/dialogs/util.service';
import { Page } from '../../../core/navigation/page';
import { lastMonths, monthOf, monthText, rangeProblem, type StatisticsMonthRange } from './month-range';

/** Sheet to choose a range of two to six months. */
@Component({
  selector: 'app-portal-statistics-select-month-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Year],
  template: `
    <header>
      <span class="grow">
        <strong>请选择开始和结束月份</strong>
        <small class="soft">（最多6个月份，最少2个月份）</small>
      </span>
      <button class="link" (click)="submit()">确定</button>
    </header>
    <h3>开始月份</h3>
    <app-year [(year)]="startYear" [stateOf]="startStateOf" (picked)="start.set($event)" />
    <h3>结束月份</h3>
    <app-year [(year)]="endYear" [stateOf]="endStateOf" (picked)="end.set($event)" />
  `,
  styles: `
    :host {
      justify-content: end;
      padding: var(--gap) var(--edge) calc(var(--edge) + env(safe-area-inset-bottom));
      background: var(--surface);
    }
    header {
      display: flex;
    }
    small {
      display: block;
    }
    h3 {
      padding-top: var(--gap);
      color: var(--text-soft);
      font-weight: 400;
    }
  `,
})
export class PortalStatisticsSelectMonthPage {
  readonly page = inject<Page<StatisticsMonthRange>>(Page);
  /**
   * Without a given range the sheet starts from the current month and the three before it.
   */
  readonly data = input(lastMonths());

  private readonly util = inject(UtilService);
  protected readonly start = linkedSignal(() => monthOf(this.data().startDate));
  protected readonly end = linkedSignal(() => monthOf(this.data().endDate));
  /**
   * The year on display is kept apart from the chosen month, so leafing to another year leaves the
   * choice alone until a month is picked.
   */
  protected readonly startYear = linkedSignal(() => new Date(monthOf(this.data().startDate)).getFullYear());
  protected readonly endYear = linkedSignal(() => new Date(monthOf(this.data().endDate)).getFullYear());
  /**
   * Compares times exactly, so both sides must be the start of a month; `monthOf` ensures this for
   * the initial choice.
   */
  protected readonly startStateOf = (month: number): DayState => ({ chosen: month === this.start() });
  protected readonly endStateOf = (month: number): DayState => ({ chosen: month === this.end() });

  /**
   * A wrong range shows its message and leaves the sheet open, with both choices kept for
   * correction.
   */
  protected submit(): void {
    const wrong = rangeProblem(this.start(), this.end());
    if (wrong) this.util.presentToast(wrong);
    else void this.page.close({ startDate: monthText(this.start()), endDate: monthText(this.end()) });
  }
}
