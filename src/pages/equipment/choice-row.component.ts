import { ChangeDetectionStrategy, Component, input } from '@angular/core';

/** In pixels. */
export const CHOICE_HEIGHT = 56;

/** A row that the user can choose from a list: `<button choice [note]="kind.model">{{ kind.name }}</button>`. */
@Component({
  selector: 'button[choice]',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <span class="grow cut"><ng-content /></span>
    <span class="soft small cut">{{ note() }}</span>
  `,
  styles: `
    :host {
      background: var(--surface);
    }
  `,
  host: { class: 'row' },
})
export class ChoiceRow {
  readonly note = input<string>();
}
