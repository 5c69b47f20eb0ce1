/*
 * Draws a record's history as cards in the order given, each with a title, time and lines, plus
 * whatever voice note, media and call buttons the step has. The data comes in through `steps`;
 * playing and media display are left to child components, and calls go to `PhoneCallService`.
 */
import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { call } from 'ionicons/icons';
import { PhoneCallService } from '../core/dialogs/phone-call.service';
import { NamedPipe } from '../pipes/named.pipe';
import { Lines, type Line } from './lines.component';
import { MediaDisplayComponent } from './media/media-display.component';
import { AudioPlayComponent } from './voice/audio-play.component';

// Needed by the icon on the call buttons below.
addIcons({ call });

/**
 * Someone offered as a call button under a step. `phone` is handed to `phoneCall` as it stands,
 * null included.
 */
export interface PersonToCall {
  name?: string;
  phone?: string | null;
}

/**
 * One card. `time` is formatted by `DatePipe`, which also takes milliseconds written as a string
 * of digits; without a time, the place stays empty.
 */
export interface Step {
  title: string;
  /** Epoch milliseconds. */
  time?: number | string;
  lines: readonly Line[];
  /** URLs joined by ",". */
  media?: string;
  /**
   * URL of the recording. Null, undefined or an empty string leaves out the player.
   */
  voice?: string | null;
  /** Seconds, "m:s" or "h:m:s". If missing, the player measures the length. */
  voiceLength?: string | null;
  /**
   * An empty list is treated like a missing one, so no empty button area takes up a gap in the
   * card.
   */
  people?: readonly PersonToCall[];
}

/** The history of a record, with a card for each step. */
@Component({
  selector: 'app-steps',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AudioPlayComponent, DatePipe, IonIcon, Lines, MediaDisplayComponent, NamedPipe],
  template: `
    @for (step of steps(); track $index) {
      <article class="card padded" tabindex="0">
        <header>
          <h2 class="grow">{{ step.title }}</h2>
          <time class="soft small">{{ step.time | date: 'yyyy/MM/dd HH:mm' }}</time>
        </header>
        <app-lines [lines]="step.lines" />
        @if (step.voice; as url) {
          <app-audio-play [url]="url" [duration]="step.voiceLength" />
        }
        @if (step.media; as urls) {
          <app-media-display [urls]="urls" />
        }
        @if (step.people?.length) {
          <div class="people">
            @for (person of step.people; track $index) {
              @let name = person.name | named;
              <button class="second" [attr.aria-label]="'呼叫' + name" (click)="calls.phoneCall(person.phone)">
                <ion-icon name="call" aria-hidden="true" />{{ name }}
              </button>
            }
          </div>
        }
      </article>
    }
  `,
  styles: `
    article {
      display: grid;
      gap: var(--gap);
    }
    header {
      display: flex;
      align-items: center;
    }
    .people {
      display: flex;
      flex-wrap: wrap;
      gap: 8px;
    }
    .people button {
      display: inline-flex;
      align-items: center;
      gap: 6px;
      width: auto;
    }
  `,
})
export class Steps {
  /**
   * Cards are tracked by position, not identity: after a change, the card at index 0 is reused for
   * whatever step is now first. Supply a new array to update the view, since change detection is
   * `OnPush`.
   */
  readonly steps = input.required<readonly Step[]>();
  protected readonly calls = inject(PhoneCallService);
}
