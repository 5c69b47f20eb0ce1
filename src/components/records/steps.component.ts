import { DatePipe } from '@angular/common';
import {
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  Injector,
  afterNextRender,
  effect,
  inject,
  input,
  untracked,
} from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { call } from 'ionicons/icons';
import { PhoneCallService } from '../../core/dialogs/phone-call.service';
import { UtilService } from '../../core/dialogs/util.service';
import { Page } from '../../core/navigation/page';
import { RECORD_CHANGED } from '../../core/requests/once';
import { NamedPipe } from '../../pipes/named.pipe';
import type { Draft } from '../fields/draft';
import { MediaDisplayComponent } from '../media/media-display.component';
import { AudioPlayComponent } from '../voice/audio-play.component';
import { Lines, type Line } from './lines.component';

addIcons({ call });

export interface PersonToCall {
  name?: string;
  phone?: string | null;
}

export interface Step {
  title: string;
  /** Epoch milliseconds. */
  time?: number | string;
  lines: readonly Line[];
  /** URLs joined by ",". */
  media?: string;
  voice?: string | null;
  /** Seconds, "m:s" or "h:m:s". If missing, the player measures the length. */
  voiceLength?: string | null;
  people?: readonly PersonToCall[];
}

/**
 * Shows a message and scrolls to the page's `app-steps` if a reload brings another user's step after the user has
 * entered something in the form. Otherwise, the user could submit the form without having seen this step.
 *
 * `isNew` returns whether another user has changed the record since it was `seen`.
 */
export function showNewSteps<T>(record: () => T | undefined, draft: Draft, isNew: (now: T, seen: T) => boolean): void {
  const page = inject(Page);
  const util = inject(UtilService);
  const injector = inject(Injector);
  const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  let lastSeen: T | undefined;
  effect(() => {
    const now = record();
    if (!page.shown()) return;
    const seen = lastSeen;
    lastSeen = now;
    untracked(() => {
      if (!now || !seen || !draft.hasInput() || !isNew(now, seen)) return;
      util.presentToast(RECORD_CHANGED.message);
      const scroll = () => host.querySelector('app-steps')?.scrollIntoView({ block: 'end', behavior: 'smooth' });
      afterNextRender(scroll, { injector });
    });
  });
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
  readonly steps = input.required<readonly Step[]>();
  protected readonly calls = inject(PhoneCallService);
}
