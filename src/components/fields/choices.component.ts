/*
 * Offers a few choices as invisible radio inputs inside styled labels. The template compares
 * `chosen` with each code, and a change writes the code of the tapped choice back. The code is
 * taken from the tuple and not from the input element, so numbers and booleans keep their type.
 */
import { ChangeDetectionStrategy, Component, input, model } from '@angular/core';

/** A code and its label. A `bad` choice turns red when chosen. */
export type Choice<T> = readonly [code: T, label: string, bad?: boolean];

/**
 * Shared by all instances, so that each group gets its own number.
 */
let groupCount = 0;

/** Radio buttons for a few choices. With `readonly`, plain text with the chosen label highlighted. */
@Component({
  selector: 'app-choices',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @for (one of choices(); track one[0]) {
      <label [class.chosen]="chosen() === one[0]" [class.bad]="one[2]">
        <input
          type="radio"
          [name]="name"
          [checked]="chosen() === one[0]"
          [disabled]="readonly()"
          (change)="chosen.set(one[0])"
        />
        {{ one[1] }}
      </label>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      gap: 8px;
    }
    label {
      display: grid;
      flex: 1 0 21%;
      place-items: center;
      /* A label breaks only if it is wider than a whole line. */
      min-width: fit-content;
      min-height: var(--touch);
      padding: 4px;
      border-radius: 8px;
      background: var(--ground);
      text-align: center;
      overflow-wrap: anywhere;
      text-wrap: balance;
    }
    label.chosen {
      background: var(--blue-soft);
      box-shadow: inset 0 0 0 2px var(--blue);
      color: var(--blue);
      font-weight: 600;
    }
    label.chosen.bad {
      background: var(--red-soft);
      box-shadow: inset 0 0 0 2px var(--red);
      color: var(--red);
    }
    input {
      position: absolute;
      opacity: 0;
    }
    :host([aria-readonly]) {
      gap: 4px 16px;
    }
    :host([aria-readonly]) label {
      flex: 0 1 auto;
      min-height: 0;
      padding: 2px 8px;
      box-shadow: none;
    }
    :host([aria-readonly]) label:not(.chosen) {
      padding-inline: 0;
      background: none;
      color: var(--text-soft);
    }
    label:has(:focus-visible) {
      outline: 2px solid var(--blue);
      outline-offset: 2px;
    }
  `,
  host: { role: 'radiogroup', '[attr.aria-readonly]': 'readonly() || null' },
})
export class Choices<T extends string | number | boolean> {
  readonly choices = input.required<readonly Choice<T>[]>();
  /**
   * Compared with `===`: a value that equals none of the codes leaves the group without a choice.
   */
  readonly chosen = model.required<T>();
  /**
   * The host binding turns false into null, which removes `aria-readonly`. With the value "false"
   * the attribute would still exist, and the read-only styles would match.
   */
  readonly readonly = input(false);
  /**
   * Browsers allow one checked radio per name, so groups with the same name could uncheck each
   * other. The first group is `choices-0`, the next `choices-1`.
   */
  protected readonly name = `choices-${groupCount++}`;
}
