/*
 * Renders a table of accident types with one column for each entry of `COUNTS`, either as plain
 * numbers or as inputs. The parent owns the rows and passes them in through `counts`. Each
 * keystroke is reduced to digits and sent back to the parent as a new array. While editing, rows
 * whose `state` is off are hidden, but they stay in the array.
 */
import { ChangeDetectionStrategy, Component, booleanAttribute, input, model } from '@angular/core';
import type { AccidentTypeCount } from './month-report.service';

/**
 * Field name and label of each column. The order must match the two fixed headings in the
 * template. `as const` keeps the names literal, so `enterCount` accepts just these keys.
 */
const COUNTS = [
  ['deathNum', '死亡'],
  ['injuriesNum', '重伤'],
] as const;

/** Deaths and serious injuries by type of accident. With `editable`, the user enters them for the chosen types. */
@Component({
  selector: 'app-accident-counts',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <table>
      <thead>
        <tr>
          <th>序号</th>
          <th class="type">责任事故类别</th>
          <th>死亡/人</th>
          <th>重伤/人</th>
        </tr>
      </thead>
      <tbody>
        @for (one of counts(); track $index; let index = $index) {
          @if (one.state || !editable()) {
            <tr>
              <td>{{ index + 1 }}</td>
              <td class="type">{{ one.symAtypeName }}</td>
              @for (count of columns; track count[0]) {
                <td [class.harm]="+one[count[0]] > 0">
                  @if (editable()) {
                    <input
                      inputmode="numeric"
                      maxlength="12"
                      placeholder="0"
                      [attr.aria-label]="one.symAtypeName + count[1] + '人数'"
                      [value]="one[count[0]]"
                      (input)="enterCount(index, count[0], $any($event.target))"
                    />
                  } @else {
                    {{ one[count[0]] || 0 }}
                  }
                </td>
              }
            </tr>
          }
        }
      </tbody>
    </table>
  `,
  styles: `
    table {
      width: 100%;
      table-layout: fixed;
      border-collapse: collapse;
    }
    th {
      width: 56px;
      padding: 8px 4px;
      background: var(--ground);
      color: var(--text-soft);
      font-size: var(--small);
      font-weight: 400;
    }
    th:first-child {
      width: 36px;
    }
    td {
      height: 44px;
      padding: 4px;
      border-bottom: 1px solid var(--line);
      text-align: center;
      overflow-wrap: anywhere;
    }
    .type {
      width: auto;
      text-align: start;
    }
    .harm,
    .harm input {
      color: var(--red);
      font-weight: 600;
    }
    input {
      width: 100%;
      height: var(--touch);
      border: 1px solid var(--line);
      border-radius: 8px;
      background: none;
      text-align: center;
    }
  `,
})
export class AccidentCounts {
  readonly counts = model.required<readonly AccidentTypeCount[]>();
  readonly editable = input(false, { transform: booleanAttribute });
  protected readonly columns = COUNTS;

  /**
   * Writes the digits back to the element itself, because the binding alone may not: if "12"
   * becomes "12a", the stored value is "12" again, so Angular sees no change and would leave the
   * letter visible. Counts are stored as text, and a cleared input as "".
   */
  protected enterCount(index: number, key: (typeof COUNTS)[number][0], input: HTMLInputElement): void {
    input.value = input.value.replace(/\D/g, '');
    // `index` is the position in the full array, not among the visible rows. The array and the row
    // are copied, so the model sees a new value and the parent's old rows stay untouched.
    this.counts.update((counts) => counts.with(index, { ...counts[index]!, [key]: input.value }));
  }
}
