import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { MediaDisplayComponent } from '../../components/media/media-display.component';
import { Lines } from '../../components/lines.component';
import { stageLines, type Stage } from './record-kind';
import type { SchoolRecord } from './record.service';

/** What was done at one stage of a record. */
@Component({
  selector: 'app-stage-facts',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DatePipe, Lines, MediaDisplayComponent],
  template: `
    <header>
      <h2 class="grow">{{ stage().title }}</h2>
      <time class="soft small">{{ record()[stage().time ?? ''] | date: 'yyyy/MM/dd HH:mm' }}</time>
    </header>
    <app-lines [lines]="lines()" />
    @if (media(); as urls) {
      <app-media-display [urls]="urls" />
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: var(--gap);
    }
    header {
      display: flex;
      align-items: center;
    }
  `,
  host: { class: 'card padded' },
})
export class StageFacts {
  readonly stage = input.required<Stage>();
  readonly record = input.required<SchoolRecord>();

  protected readonly lines = computed(() => stageLines(this.stage(), this.record()));
  protected readonly media = computed(() =>
    this.stage()
      .fields.find(({ control }) => control === 'media')
      ?.tell(this.record()),
  );
}
