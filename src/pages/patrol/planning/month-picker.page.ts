/*
 * Shows one year at a time and closes with the chosen months, each given as a timestamp of its
 * start. Both the calendar and the header read `picked`, and each tap replaces it with the result
 * of `toggleDate`. The calendar starts at the current year and disables the months that have
 * passed.
 */
import { ChangeDetectionStrategy, Component, inject, input, linkedSignal, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import type { DayState } from '../../../components/calendar/month.component';
import { Year } from '../../../components/calendar/year.component';
import { PageHeader } from '../../../components/page/page-header.component';
import { Page } from '../../../core/navigation/page';
import { firstOfMonth, ionDateFormate } from '../../../core/texts/times';
import { monthsBetween, toggleDate } from './schedule';

@Component({
  selector: 'app-month-picker-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, PageHeader, Year],
  template: `
    <ion-header heading="选择日期" backText="返回">
      <button class="link" (click)="page.close([...picked()])">确定</button>
    </ion-header>
    <ion-content>
      <div class="card padded span">
        <span>
          <small class="soft">开始日期</small>
          {{ textAt(0) }}
        </span>
        <span aria-hidden="true">→</span>
        <span>
          <small class="soft">结束日期</small>
          {{ textAt(-1) }}
        </span>
      </div>
      <div class="card padded">
        <p class="soft">月巡查月数：{{ picked().length }}个月</p>
        <app-year [(year)]="year" [firstYear]="thisYear" [stateOf]="stateOf" (picked)="select($event)" />
      </div>
    </ion-content>
  `,
  styles: `
    .span {
      display: flex;
      align-items: center;
      justify-content: space-around;
    }
    .span span {
      display: grid;
      min-height: 46px;
    }
  `,
})
export class MonthPickerPage {
  readonly page = inject<Page<number[]>>(Page);
  /** The chosen months. By default the current one, so that a tap on a later month also selects the months between. */
  readonly checkList = input<readonly number[]>();

  /**
   * Months are compared by value, so those in `checkList` must be exact starts of months, like
   * this one.
   */
  private readonly thisMonth = firstOfMonth();
  protected readonly thisYear = new Date().getFullYear();
  protected readonly year = signal(this.thisYear);
  /**
   * The default applies only if no list was passed; an empty list stays empty.
   */
  protected readonly picked = linkedSignal(() => this.checkList() ?? [this.thisMonth]);

  protected readonly stateOf = (month: number): DayState => {
    // The current month can still be chosen, even when part of it is over.
    return { chosen: this.picked().includes(month), disabled: month < this.thisMonth };
  };

  protected textAt(index: number): string {
    // Index 0 is the first month and -1 the last. If nothing is picked, the text is empty.
    const month = this.picked().at(index);
    return month ? ionDateFormate(month, 'M月') : '';
  }

  protected select(month: number): void {
    // `monthsBetween` supplies the months to fill in when a tap selects a range.
    this.picked.update((picked) => toggleDate(picked, month, monthsBetween));
  }
}
