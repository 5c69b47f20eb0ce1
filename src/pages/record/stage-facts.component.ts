import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { callOutline } from 'ionicons/icons';
import { MediaDisplayComponent } from '../../components/media/media-display.component';
import { Lines } from '../../components/lines.component';
import { PhoneCallService } from '../../core/phone-call.service';
import { stageLines, type Stage } from './record-kind';
import type { SchoolRecord } from './record.service';

addIcons({ callOutline });

/** What was done at one stage of a record. */
@Component({
  selector: 'app-stage-facts',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DatePipe, IonIcon, Lines, MediaDisplayComponent],
  template: `
    <header>
      <h2 class="grow">{{ stage().title }}</h2>
      <time class="soft small">{{ record()[stage().time ?? ''] | date: 'yyyy/MM/dd HH:mm' }}</time>
    </header>
    <app-lines [lines]="lines()" />
    @if (callable().length) {
      <div>
        @for (person of callable(); track $index) {
          <button class="second" [attr.aria-label]="'拨打' + person.name" (click)="calls.phoneCall(person.mobile)">
            <ion-icon name="call-outline" aria-hidden="true" />{{ person.name }}
          </button>
        }
      </div>
    }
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
    div {
      display: flex;
      flex-wrap: wrap;
      gap: 8px;
    }
    button {
      width: auto;
    }
    ion-icon {
      margin-inline-end: 6px;
      vertical-align: -2px;
    }
  `,
  host: { class: 'card padded' },
})
export class StageFacts {
  readonly stage = input.required<Stage>();
  readonly record = input.required<SchoolRecord>();
  protected readonly calls = inject(PhoneCallService);

  protected readonly lines = computed(() => stageLines(this.stage(), this.record()));
  protected readonly callable = computed((): { name: string; mobile?: string }[] =>
    this.stage().fields.flatMap((field) => ('calls' in field && field.calls && this.record()[field.names]) || []),
  );
  protected readonly media = computed(() =>
    this.stage()
      .fields.find(({ control }) => control === 'media')
      ?.tell(this.record()),
  );
}
