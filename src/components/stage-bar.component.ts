import { ChangeDetectionStrategy, Component, input, linkedSignal, model, type WritableSignal } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { checkmark } from 'ionicons/icons';

addIcons({ checkmark });

/**
 * The stage that a page shows: the one that its record waits for. But when others have taken on what the user was about
 * to, and the next step is the user's as well, its form comes only when it is asked for: the finger may still be on the
 * button of the last one.
 */
export function stageInSight(reached: () => number, mayAct: () => boolean): WritableSignal<number> {
  return linkedSignal<{ stage: number; acts: boolean }, number>({
    source: () => ({ stage: reached(), acts: mayAct() }),
    computation: (now, before) => {
      const stays = before?.source.stage && (before.source.stage === now.stage || (before.source.acts && now.acts));
      return stays ? before.value : now.stage;
    },
  });
}

/** The way of a record, stage by stage. Those that it has got to can be looked at. */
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
    /* The way between two marks. */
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
  /** The stage that the record waits for. */
  readonly reached = input.required<number>();
  readonly shown = model.required<number>();
}
