/*
 * Renders codes as native radio buttons, invisible themselves, whose labels show which is chosen.
 * A change writes the code to `chosen` and so to a parent that binds it.
 */
import { ChangeDetectionStrategy, Component, input, model } from '@angular/core';

let groups = 0;

/** A few codes with their labels, all in sight and always one of them chosen. */
@Component({
  selector: 'app-choices',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @for (one of choices(); track one[0]) {
      <label [class.chosen]="chosen() === one[0]">
        <input type="radio" [name]="name" [checked]="chosen() === one[0]" (change)="chosen.set(one[0])" />
        {{ one[1] }}
      </label>
    }
  `,
  styles: `
    :host {
      display: flex;
      gap: 8px;
    }
    label {
      display: grid;
      flex: 1;
      place-items: center;
      min-height: var(--touch);
      border-radius: 8px;
      background: var(--ground);
    }
    label.chosen {
      background: var(--blue-soft);
      box-shadow: inset 0 0 0 2px var(--blue);
      color: var(--blue);
      font-weight: 600;
    }
    input {
      position: absolute;
      opacity: 0;
    }
    label:has(:focus-visible) {
      outline: 2px solid var(--blue);
      outline-offset: 2px;
    }
  `,
  host: { role: 'radiogroup' },
})
export class Choices<T extends string> {
  /**
   * Pairs of code and label. The codes must be unique, as they identify the rows and decide which
   * is marked.
   */
  readonly choices = input.required<readonly (readonly [T, string])[]>();
  readonly chosen = model.required<T>();
  /**
   * Radio buttons that share a name exclude each other, so each instance takes its own:
   * `choices-0`, then `choices-1`.
   */
  protected readonly name = `choices-${groups++}`;
}
