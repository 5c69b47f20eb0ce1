/*
 * Lays out a monthly report as a button row: a document icon, the title, and below it the
 * projected content beside the date. The row emits nothing itself; clicks are those of the host
 * button.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { addIcons } from 'ionicons';
import { documentText } from 'ionicons/icons';
import { Avatar } from './avatar.component';

// `Avatar` registers just its own two icons, so the one named "document-text" has to be added
// here.
addIcons({ documentText });

/** Height of a row in pixels. */
export const monthReportHeight = 76;

/** A list row for a monthly report: `<button [monthReport]="title" [date]="day">author</button>`. */
@Component({
  selector: 'button[monthReport]',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Avatar],
  template: `
    <app-avatar icon="document-text" />
    <span class="grow">
      <strong class="cut">{{ monthReport() }}</strong>
      <span class="soft small">
        <span class="grow cut"><ng-content /></span>
        {{ date() }}
      </span>
    </span>
  `,
  styles: `
    :host {
      background: var(--surface);
    }
    strong {
      display: block;
    }
    .small {
      display: flex;
      gap: var(--gap);
    }
  `,
  host: { class: 'row opens' },
})
export class MonthReportRow {
  /**
   * Doubles as the selector's attribute, so binding the title is also what turns a button into
   * this row.
   */
  readonly monthReport = input.required<string>();
  /**
   * Printed as given, without formatting; null or undefined leaves the place empty.
   */
  readonly date = input<string | null>();
}
