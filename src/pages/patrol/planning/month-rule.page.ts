/*
 * Edits the rule of a monthly plan in one of three forms: single days, weekdays or weeks of the
 * month. Days are kept in `days`, and the labels of both other forms share `chosen`, so switching
 * the type loses nothing. Only `submit` narrows this to the current type and closes the page with
 * the rule. All of this state starts from `monthTime`.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, linkedSignal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { Month, type DayState } from '../../../components/calendar/month.component';
import { WeekHeads } from '../../../components/calendar/week-heads.component';
import { Chips } from '../../../components/fields/chips.component';
import { PageHeader } from '../../../components/page/page-header.component';
import { UtilService } from '../../../core/dialogs/util.service';
import { Page } from '../../../core/navigation/page';
import { firstOfMonth, ionDateFormate, midnight } from '../../../core/texts/times';
import { WEEKDAYS, monthsBetween, spaced, type MonthTime } from './schedule';

const RULE_TYPES: Record<MonthTime['type'], string> = {
  DAY: '按具体日期选择',
  WEEKDAY: '按星期选择',
  WEEK: '按各周选择',
};
/**
 * Has no entry for `DAY`, which uses the calendar instead. The order here is also the order in
 * which `submit` saves the labels.
 */
const LABELS = { WEEKDAY: WEEKDAYS, WEEK: ['第一周', '第二周', '第三周', '第四周'] };

/** Modal page to choose the days on which a monthly plan can be patrolled. */
@Component({
  selector: 'app-month-rule-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Chips, IonContent, Month, PageHeader, WeekHeads],
  template: `
    <ion-header heading="选择日期" backText="返回">
      <button class="link" (click)="submit()">确定</button>
    </ion-header>
    <ion-content>
      <p class="soft">您选择的巡查日期为：{{ span() }}</p>
      <div class="card">
        <button class="row opens" (click)="selectType()">{{ ruleTypes[type()] }}</button>
      </div>
      <div class="card padded">
        @if (type() === 'DAY') {
          <app-week-heads />
          @for (month of months(); track month) {
            <h3>{{ title(month) }}</h3>
            <app-month [month]="month" [stateOf]="stateOf" (picked)="select($event)" />
          }
        } @else {
          <app-chips [labels]="labels()" [(chosen)]="chosen" />
        }
      </div>
    </ion-content>
  `,
  styles: `
    p {
      padding: var(--edge) var(--edge) 0;
    }
    h3 {
      padding: var(--edge) 0 4px;
    }
  `,
})
export class MonthRulePage {
  readonly page = inject<Page<MonthTime>>(Page);
  /** The months of the plan, ascending. */
  readonly selectedMonth = input<readonly number[]>([firstOfMonth()]);
  readonly monthTime = input<MonthTime>();

  private readonly util = inject(UtilService);
  protected readonly ruleTypes = RULE_TYPES;
  protected readonly type = linkedSignal(() => this.monthTime()?.type ?? 'DAY');
  /**
   * The cast hides that the result is undefined for `DAY`. The template shows the chips only for
   * the other types, and `submit` falls back to an empty list.
   */
  protected readonly labels = computed(() => LABELS[this.type() as keyof typeof LABELS]);
  private readonly days = linkedSignal<readonly number[]>(() => {
    const rule = this.monthTime();
    return rule?.type === 'DAY' ? rule.time : [];
  });
  /** The chosen weekdays and weeks, kept when the user changes the type. */
  protected readonly chosen = linkedSignal<readonly string[]>(() => {
    const rule = this.monthTime();
    // For these types, `rule.time` is one text of joined labels, so this searches for each label
    // within it. It works as long as no label is part of another.
    return rule && rule.type !== 'DAY' ? LABELS[rule.type].filter((label) => rule.time.includes(label)) : [];
  });

  /** All months from the plan's first to its last, even those it leaves out. */
  protected readonly months = computed(() => {
    const first = this.selectedMonth()[0] ?? 0;
    const last = this.selectedMonth().at(-1) ?? first;
    // The set removes the repeated month when the plan has only one, since the template tracks the
    // calendars by month. For March and June, it also yields April and May.
    return [...new Set([first, ...monthsBetween(first, last), last])];
  });
  protected readonly span = computed(() => {
    const first = this.months()[0] ?? 0;
    const last = this.months().at(-1) ?? 0;
    // The last day is found by going to the start of the following month and one day back, which
    // suits months of any length. March to June gives "03/01 - 06/30".
    return [first, midnight(firstOfMonth(last, 1), -1)].map((day) => ionDateFormate(day, 'MM/dd')).join(' - ');
  });

  protected readonly stateOf = (day: number): DayState => ({ chosen: this.days().includes(day) });

  protected title(month: number): string {
    return ionDateFormate(month, 'yyyy 年 MM 月');
  }

  protected select(day: number): void {
    // New days are appended in the order of the taps; `submit` sorts them.
    this.days.update((days) => (days.includes(day) ? days.filter((one) => one !== day) : [...days, day]));
  }

  protected async selectType(): Promise<void> {
    const choices = Object.entries(RULE_TYPES).map(([value, text]) => ({ text, value: value as MonthTime['type'] }));
    // If the user cancels, the type stays as it is.
    this.type.set((await this.util.choose('', choices)) ?? this.type());
  }

  protected submit(): void {
    const type = this.type();
    const labels = this.labels() ?? [];
    // Filtering `labels` instead of `chosen` drops the labels of the other type and restores the
    // fixed order. If 周一, 第三周 and 第一周 were tapped and the type is `WEEK`, 第一周 and 第三周 remain, in
    // this order.
    const inOrder = labels.filter((label) => this.chosen().includes(label));
    void this.page.close(
      type === 'DAY' ? { type, time: [...this.days()].sort((a, b) => a - b) } : { type, time: spaced(inOrder) },
    );
  }
}
