import { ChangeDetectionStrategy, Component, afterNextRender, inject, input, signal, type Signal } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { mic } from 'ionicons/icons';
import { Page } from '../../core/navigation/page';
import { clockText } from './durations';

addIcons({ mic });

/** Shows the seconds while a voice note is recorded. */
@Component({
  selector: 'app-recording-modal-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon],
  template: `
    <div class="sign" role="status">
      <ion-icon name="mic" aria-hidden="true" />
      请说话...
      <span aria-hidden="true">{{ clockText(seconds()()) }}</span>
    </div>
  `,
  styles: `
    :host {
      align-items: center;
      justify-content: center;
    }
    .sign {
      display: grid;
      justify-items: center;
      gap: 8px;
      width: 176px;
      padding: 28px 0 20px;
      border-radius: 16px;
      background: var(--text);
      color: #fff;
    }
    ion-icon {
      margin-bottom: 16px;
      padding: 16px;
      border-radius: 50%;
      background: var(--blue);
      font-size: 36px;
      animation: breathe 1.2s ease-in-out infinite alternate;
    }
    span {
      font-size: var(--large);
      font-variant-numeric: tabular-nums;
    }
    @keyframes breathe {
      from {
        box-shadow: 0 0 0 2px rgb(255 255 255 / 30%);
      }
      to {
        box-shadow: 0 0 0 14px rgb(255 255 255 / 15%);
      }
    }
  `,
})
export class RecordingModalPage {
  /** Resolves when the recording ends. The page then closes. */
  readonly finished = input<Promise<unknown>>();
  readonly seconds = input<Signal<number>>(signal(0));
  readonly page = inject<Page<void>>(Page);
  protected readonly clockText = clockText;

  constructor() {
    afterNextRender(() => void this.finished()?.then(() => this.page.close()));
  }
}
