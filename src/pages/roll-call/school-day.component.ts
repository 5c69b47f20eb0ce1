import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { DateField } from '../../components/date-field.component';
import { loaded } from '../../components/loaded';
import { convertToDate } from '../../core/times';
import { RollCallService, weekText } from './roll-call.service';

/** The day that a page is about, today unless another is picked, and where it lies in the semester. */
export function chosenDay() {
  const rollCalls = inject(RollCallService);
  const today = convertToDate(Date.now());
  const picked = signal(`${today}T00:00:00.000Z`);
  const date = computed(() => picked().slice(0, 10) || today);
  const place = loaded(date, (day) => rollCalls.schoolDay(day));
  const problem = () => (place.data()?.weekOfSemester === 0 ? '无法匹配到对应的周数，请先确认是否设置学期' : '');
  return { today, picked, date, place, problem };
}

@Component({
  selector: 'app-school-day',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DateField],
  template: `
    @let place = day().place;
    @if (place.data(); as data) {
      <span class="grow soft">{{ weekText(data) }}</span>
    } @else if (place.message() && !place.loading()) {
      <button class="link" (click)="place.reload()">{{ place.message() }}</button>
    }
    <app-date-field label="日期" [placeholder]="day().today" [max]="day().today" [(value)]="day().picked" />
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
  protected readonly weekText = weekText;
}
