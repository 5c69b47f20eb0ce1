/*
 * Shows one button per label and keeps the chosen labels in the two-way `chosen` list. A tap goes
 * through `toggle`, which sets a new array instead of changing the held one, so that the signal
 * notices the change.
 */
import { ChangeDetectionStrategy, Component, booleanAttribute, input, model } from '@angular/core';

/** Buttons for choosing words from a short list, or at most one word with `single`. */
@Component({
  selector: 'app-chips',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @for (label of labels(); track label) {
      <button [attr.aria-pressed]="chosen().includes(label)" (click)="toggle(label)">{{ label }}</button>
    }
  `,
  styles: `
    :host {
      display: grid;
      /* Four in a row, or fewer if labels of three characters need more space. */
      grid-template-columns: repeat(auto-fill, minmax(max(21%, 3ic), 1fr));
      gap: 8px;
    }
    button {
      padding: 0;
      background: var(--ground);
      text-wrap: balance;
    }
    [aria-pressed='true'] {
      background: var(--blue);
      color: #fff;
    }
  `,
})
export class Chips {
  readonly labels = input.required<readonly string[]>();
  readonly chosen = model.required<readonly string[]>();
  readonly single = input(false, { transform: booleanAttribute });

  protected toggle(label: string): void {
    this.chosen.update((chosen) => {
      // This comes before the check of `single`, so a second tap clears a single choice too.
      if (chosen.includes(label)) return chosen.filter((one) => one !== label);
      // With `['a']` chosen, a tap on `b` gives `['a', 'b']`, or `['b']` with `single`.
      return this.single() ? [label] : [...chosen, label];
    });
  }
}
