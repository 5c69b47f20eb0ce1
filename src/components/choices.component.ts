import { ChangeDetectionStrategy, Component, input, model } from '@angular/core';

/** What can be chosen, in a word; a bad one turns red. */
export type Choice<V> = readonly [value: V, label: string, bad?: boolean];

let groups = 0;

/** One of a few, all in sight: `<app-choices label="处理状态" [choices]="states" [(chosen)]="state" />`. */
@Component({
  selector: 'app-choices',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @for (choice of choices(); track choice[0]) {
      <label [class.chosen]="chosen() === choice[0]" [class.bad]="choice[2]">
        <input
          type="radio"
          [name]="name"
          [checked]="chosen() === choice[0]"
          [disabled]="disabled()"
          (change)="chosen.set(choice[0])"
        />
        {{ choice[1] }}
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
      flex: 1 0 auto;
      place-items: center;
      max-width: 100%;
      min-height: var(--touch);
      padding: 8px 12px;
      border-radius: 8px;
      background: var(--ground);
    }
    .chosen {
      background: var(--blue-soft);
      box-shadow: inset 0 0 0 2px var(--blue);
      color: var(--blue);
      font-weight: 600;
    }
    .chosen.bad {
      background: var(--red-soft);
      box-shadow: inset 0 0 0 2px var(--red);
      color: var(--red);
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
  host: { role: 'radiogroup', '[attr.aria-label]': 'label()' },
})
export class Choices<V> {
  readonly label = input.required<string>();
  readonly choices = input.required<readonly Choice<V>[]>();
  readonly chosen = model<V>();
  readonly disabled = input(false);

  protected readonly name = `choices-${groups++}`;
}
