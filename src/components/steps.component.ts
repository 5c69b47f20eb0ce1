import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { Lines, type Line } from './lines.component';
import { MediaDisplayComponent } from './media/media-display.component';
import { AudioPlayComponent } from './voice/audio-play.component';

/** What somebody did to a record. */
export interface Step {
  title: string;
  /** Epoch milliseconds. */
  time?: number | string;
  lines: readonly Line[];
  /** Addresses joined by ",". */
  media?: string;
  voice?: string | null;
}

/** The way of a record, step by step in the order given. */
@Component({
  selector: 'app-steps',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AudioPlayComponent, DatePipe, Lines, MediaDisplayComponent],
  template: `
    @for (step of steps(); track $index) {
      <article class="card padded" tabindex="0">
        <header>
          <h2 class="grow">{{ step.title }}</h2>
          <time class="soft small">{{ step.time | date: 'yyyy/MM/dd HH:mm' }}</time>
        </header>
        <app-lines [lines]="step.lines" />
        @if (step.voice; as url) {
          <app-audio-play [url]="url" />
        }
        @if (step.media; as urls) {
          <app-media-display [urls]="urls" />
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
  `,
})
export class Steps {
  readonly steps = input.required<readonly Step[]>();
}
