/*
 * Keeps the day a roll-call page works on and draws the bar where the user changes it. The page
 * calls `chosenDay` and hands the result to the bar, so both share the same signals. A pick in the
 * date field sets `picked`, which changes `date`, and `schoolDay` loads the week data for that
 * date.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { DateField } from '../../components/fields/date-field.component';
import { loaded } from '../../components/page/loaded';
import { Clock } from '../../core/texts/clock';
import { convertToDate, type PickerTime, type TimeValue } from '../../core/texts/times';
import { RollCallService, weekText } from './roll-call.service';

/**
 * Creates the state of an `app-school-day`, which shows `defaultDay` until the user picks a day. `problem` is a message
 * for days outside the semesters.
 */
export function chosenDay(defaultDay: () => TimeValue = signal(Date.now())) {
  // `inject` needs an injection context, so call `chosenDay` from a field initializer or a
  // constructor.
  const rollCalls = inject(RollCallService);
  const picked = signal<PickerTime>('');
  // Keeps the ten characters of the date and drops the time. Before a pick, the slice of '' is ''
  // again, so the default day counts.
  const date = computed(() => picked().slice(0, 10) || convertToDate(defaultDay()));
  const schoolDay = loaded(date, (day) => rollCalls.schoolDay(day));
  // Without data the comparison is with undefined, so there is no message while the day loads.
  const problem = () => (schoolDay.data()?.weekOfSemester === 0 ? '无法匹配到对应的周数，请先确认是否设置学期' : '');
  return { picked, date, schoolDay, problem };
}

@Component({
  selector: 'app-school-day',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DateField],
  template: `
    @let schoolDay = day().schoolDay;
    @if (schoolDay.data(); as data) {
      <span class="grow soft">{{ weekText(data) }}</span>
    } @else if (schoolDay.message() && !schoolDay.loading()) {
      <button class="link" (click)="schoolDay.reload()">{{ schoolDay.message() }}</button>
    }
    <app-date-field
      required
      label="日期"
      [max]="today()"
      [value]="day().date() + 'T00:00:00.000Z'"
      (valueChange)="day().picked.set($event)"
    />
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      justify-content: space-between;
      padding: 0 var(--edge);
    }
    app-date-field {
      margin-inline-start: auto;
      color: var(--blue);
    }
  `,
})
export class SchoolDayBar {
  readonly day = input.required<ReturnType<typeof chosenDay>>();
  private readonly clock = inject(Clock);
  protected readonly today = computed(() => convertToDate(this.clock.today()));
  protected readonly weekText = weekText;
}
