/*
 * Lays out the twelve months of a year, asks the parent through `stateOf` how each should look,
 * and emits the start of a clicked month. The year is a two-way model: the buttons in the head
 * change it, which computes the months anew and tells a parent that binds it. A click doesn't mark
 * a month by itself; that takes a changed answer from `stateOf`.
 */
import { ChangeDetectionStrategy, Component, computed, input, model, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { chevronBack, chevronForward } from 'ionicons/icons';
import type { DayState } from './month.component';

addIcons({ chevronBack, chevronForward });

/**
 * A year with a button for each month, and buttons for other years. Months are given as their start in epoch
 * milliseconds.
 */
@Component({
  selector: 'app-year',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon],
  template: `
    <div class="head">
      <button class="icon" aria-label="上一年" [disabled]="year() <= firstYear()" (click)="year.set(year() - 1)">
        <ion-icon name="chevron-back" aria-hidden="true" />
      </button>
      <strong>{{ year() }}年</strong>
      <button class="icon" aria-label="下一年" (click)="year.set(year() + 1)">
        <ion-icon name="chevron-forward" aria-hidden="true" />
      </button>
    </div>
    @for (month of months(); track month.time) {
      <button
        class="month"
        [attr.aria-pressed]="!!month.chosen"
        [disabled]="month.disabled"
        (click)="picked.emit(month.time)"
      >
        {{ $index + 1 }}月
      </button>
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: repeat(12, 1fr);
      gap: 6px;
      container-type: inline-size;
    }
    .head {
      display: flex;
      grid-column: 1 / -1;
      align-items: center;
      justify-content: space-between;
    }
    .icon:disabled {
      visibility: hidden;
    }
    .month {
      grid-column: span 2;
      padding: 0;
      background: var(--ground);
    }
    /* With enlarged text, only four months fit in a row. */
    @container (max-width: 26ch) {
      .month {
        grid-column: span 3;
      }
    }
    .month:disabled {
      color: #8a94a3;
    }
    .month[aria-pressed='true'] {
      background: var(--blue);
      color: #fff;
    }
  `,
})
export class Year {
  readonly year = model.required<number>();
  /**
   * The back button is disabled and hidden from this year on downwards: with 2020, it goes once
   * 2020 is shown. Going forward has no limit.
   */
  readonly firstYear = input(0);
  /**
   * Called inside a `computed`, so signals that the function reads refresh the months. Without
   * any, a new function must be passed. The template ignores `note` and `unit`.
   */
  readonly stateOf = input.required<(month: number) => DayState>();
  readonly picked = output<number>();

  protected readonly months = computed(() =>
    Array.from({ length: 12 }, (_, index) => {
      // Local time with months counted from 0: for 2024, index 2 gives the midnight that starts 1
      // March.
      const time = new Date(this.year(), index).getTime();
      return { time, ...this.stateOf()(time) };
    }),
  );
}
