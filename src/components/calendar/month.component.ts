import { ChangeDetectionStrategy, Component, booleanAttribute, computed, input, output } from '@angular/core';
import { firstOfMonth, ionDateFormate, midnight } from '../../core/texts/times';

/** The look of a day or a month in a calendar. */
export interface DayState {
  chosen?: boolean;
  disabled?: boolean;
  /** A word or a count, shown below the number of the day. */
  note?: string | number;
  /** The unit of a count in `note`, for screen readers only. */
  unit?: string;
}

/** A calendar month with a button for each day. Days are local midnights in epoch milliseconds. */
@Component({
  selector: 'app-month',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @for (day of adjacentDays().before; track day) {
      <span class="adjacent" aria-hidden="true">{{ day }}</span>
    }
    @for (day of days(); track day.time) {
      <button
        [style.grid-column-start]="$first ? column() : null"
        [attr.aria-pressed]="!!day.chosen"
        [disabled]="day.disabled"
        (click)="picked.emit(day.time)"
      >
        {{ $index + 1 }}
        @if (day.note) {
          <small>
            {{ day.note }}
            <span class="unit">{{ day.unit }}</span>
          </small>
        }
      </button>
    }
    @for (day of adjacentDays().after; track day) {
      <span class="adjacent" aria-hidden="true">{{ day }}</span>
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: repeat(7, 1fr);
      /* Space for the number and the note below. */
      grid-auto-rows: minmax(2lh, auto);
      gap: 2px 0;
    }
    button {
      position: relative;
      padding: 0;
      border-radius: 10px;
    }
    button:disabled {
      background: none;
      color: #8a94a3;
    }
    :host(.six-weeks) button:disabled {
      color: inherit;
    }
    .adjacent {
      display: grid;
      place-items: center;
      min-height: var(--touch);
      color: #6c7686;
    }
    button[aria-pressed='true'] {
      background: var(--blue);
      color: #fff;
    }
    button[aria-pressed='true']:disabled {
      background: var(--line);
      color: var(--text-soft);
    }
    .unit {
      position: absolute;
      clip-path: inset(50%);
    }
    small {
      position: absolute;
      right: 0;
      bottom: 1px;
      left: 0;
      font-size: 11px;
      line-height: 13px;
    }
  `,
  host: { role: 'group', '[attr.aria-label]': 'name()', '[class.six-weeks]': 'sixWeeks()' },
})
export class Month {
  /** Any time in the month, in epoch milliseconds. */
  readonly month = input.required<number>();
  readonly stateOf = input.required<(day: number) => DayState>();
  /** Whether to always show six weeks, with the days of the adjacent months in grey. Disabled days aren't grey then. */
  readonly sixWeeks = input(false, { transform: booleanAttribute });
  readonly picked = output<number>();

  protected readonly name = computed(() => ionDateFormate(this.month(), 'yyyy年M月'));
  protected readonly column = computed(() => new Date(firstOfMonth(this.month())).getDay() + 1);
  protected readonly days = computed(() => {
    const first = firstOfMonth(this.month());
    const last = new Date(midnight(firstOfMonth(first, 1), -1)).getDate();
    return Array.from({ length: last }, (_, index) => {
      const time = midnight(first, index);
      return { time, ...this.stateOf()(time) };
    });
  });
  protected readonly adjacentDays = computed(() => {
    if (!this.sixWeeks()) return {};
    const lead = this.column() - 1;
    const length = this.days().length;
    const dates = Array.from({ length: 42 }, (_, cell) =>
      new Date(midnight(firstOfMonth(this.month()), cell - lead)).getDate(),
    );
    return { before: dates.slice(0, lead), after: dates.slice(lead + length) };
  });
}
