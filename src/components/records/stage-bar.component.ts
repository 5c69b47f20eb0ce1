import { ChangeDetectionStrategy, Component, input, linkedSignal, model, type WritableSignal } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { checkmark } from 'ionicons/icons';

addIcons({ checkmark });

export interface ShownStage extends WritableSignal<number> {
  /**
   * Waits for the reload after a refused step. If the record has then moved to a stage where the user may act, selects
   * this stage only at the next load, so that no other form appears under the user's finger.
   */
  keepDuring(reading: Promise<unknown>): Promise<void>;
}

/**
 * Returns the stage to show: the reached one, or another that the user has tapped since. `mayAct` returns whether the
 * user may take the next step.
 */
export function shownStage(record: () => unknown, reached: () => number, mayAct: () => boolean): ShownStage {
  /** The record whose new stage isn't selected yet. The next load brings a new object and selects the stage. */
  let keptRecord: unknown;
  const shown = linkedSignal<{ record: unknown; stage: number }, number>({
    source: () => ({ record: record(), stage: reached() }),
    computation: ({ stage }, before) => {
      const stays = before?.source.stage === stage && before.source.record !== keptRecord;
      return stays ? before.value : stage;
    },
  });

  async function keepDuring(reading: Promise<unknown>): Promise<void> {
    const stage = shown();
    const waitedFor = reached();
    await reading;
    if (reached() === waitedFor || !mayAct()) return;
    keptRecord = record();
    shown.set(Math.min(stage, reached() - 1));
  }
  return Object.assign(shown, { keepDuring });
}

/** The stages of a record as tabs. The user can look at all stages that the record has reached. */
@Component({
  selector: 'app-stage-bar',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon],
  template: `
    @for (name of names(); track name; let stage = $index) {
      <button
        role="tab"
        [class.done]="stage < reached()"
        [attr.aria-selected]="stage === shown()"
        [disabled]="stage > reached()"
        (click)="shown.set(stage)"
      >
        <span class="mark">
          @if (stage < reached()) {
            <ion-icon name="checkmark" aria-hidden="true" />
          } @else {
            {{ stage + 1 }}
          }
        </span>
        {{ name }}
      </button>
    }
  `,
  styles: `
    :host {
      display: flex;
      padding: 4px 8px;
      background: var(--surface);
    }
    button {
      position: relative;
      display: grid;
      flex: 1;
      justify-items: center;
      gap: 4px;
      min-height: 64px;
      padding: 8px 0;
      background: none;
      color: var(--text-soft);
      font-size: var(--small);
    }
    /* The line between two marks. */
    button + button::before {
      content: '';
      position: absolute;
      top: 21px;
      right: calc(50% + 18px);
      width: calc(100% - 36px);
      height: 2px;
      background: var(--line);
    }
    button.done + button::before {
      background: var(--blue);
    }
    .mark {
      display: grid;
      place-items: center;
      width: 28px;
      height: 28px;
      border-radius: 50%;
      background: var(--ground);
    }
    button:enabled {
      color: var(--text);
    }
    .done .mark {
      background: var(--blue-soft);
      color: var(--blue);
    }
    [aria-selected='true'] {
      font-weight: 600;
    }
    [aria-selected='true'] .mark {
      background: var(--blue);
      color: #fff;
    }
  `,
  host: { role: 'tablist' },
})
export class StageBar {
  readonly names = input.required<readonly string[]>();
  /** Index of the stage that the record has reached. */
  readonly reached = input.required<number>();
  readonly shown = model.required<number>();
}
