/*
 * Shows the running broadcast with its elapsed time, a stop button and a volume slider, and
 * renders nothing while `speakers.running()` is empty. The slider moves a local signal at once,
 * while the request to the loudspeakers follows later: one second after the last movement, or
 * immediately for the two step buttons. Both ways end in `send()`, which reads the signal at that
 * moment, so a burst of movements results in one request with the latest position.
 */
import { ChangeDetectionStrategy, Component, DestroyRef, inject, linkedSignal } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { stop, volumeHigh, volumeLow } from 'ionicons/icons';
import { UtilService } from '../../core/dialogs/util.service';
import { Loudspeakers, type Broadcast } from './loudspeakers';
import { stopAction } from './stop-action';
import { shortName } from './texts';

// The template refers to these icons in kebab case: `volumeHigh` is registered for `volume-high`.
addIcons({ stop, volumeHigh, volumeLow });

@Component({
  selector: 'app-on-air',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon],
  template: `
    @if (speakers.running(); as broadcast) {
      <div class="line">
        <span class="grow">
          <strong class="cut">{{ nameOf(broadcast.piece.name) }}</strong>
          <span class="soft small">
            {{ speakers.elapsed() }}
            @if (broadcast.piece.length) {
              / {{ broadcast.piece.length }}
            }
          </span>
        </span>
        <button class="danger" [attr.aria-busy]="speakers.stopping()" (click)="stop(broadcast)">
          <ion-icon name="stop" aria-hidden="true" />停止
        </button>
      </div>
      <div class="line">
        <button class="icon" aria-label="减小音量" (click)="step(-10)">
          <ion-icon name="volume-low" aria-hidden="true" />
        </button>
        <input
          class="grow"
          type="range"
          aria-label="音量"
          max="100"
          step="10"
          [value]="volume()"
          (input)="slide($any($event.target).valueAsNumber)"
        />
        <button class="icon" aria-label="增大音量" (click)="step(10)">
          <ion-icon name="volume-high" aria-hidden="true" />
        </button>
      </div>
    }
  `,
  styles: `
    .line {
      display: flex;
      align-items: center;
      gap: var(--gap);
      padding: 8px var(--edge) 0;
    }
    .line + .line {
      padding: 0 4px 4px;
    }
    strong {
      display: block;
    }
    .small {
      font-variant-numeric: tabular-nums;
    }
    .danger {
      display: flex;
      align-items: center;
      gap: 6px;
    }
    input {
      height: var(--touch);
      accent-color: var(--blue);
    }
  `,
})
export class OnAir {
  protected readonly speakers = inject(Loudspeakers);
  private readonly util = inject(UtilService);
  protected readonly nameOf = shortName;
  private readonly askToStop = stopAction();
  /** The position of the slider. */
  protected readonly volume = linkedSignal(this.speakers.volume);
  /**
   * Holds a value just while a slider position waits to be sent. The destroy callback relies on
   * this.
   */
  private sendTimer?: ReturnType<typeof setTimeout>;

  constructor() {
    inject(DestroyRef).onDestroy(() => {
      // Sends a waiting position at once, or the last movement before the component disappears
      // would be lost.
      if (this.sendTimer) void this.send();
    });
  }

  protected stop(broadcast: Broadcast): void {
    void this.askToStop(broadcast);
  }

  protected slide(volume: number): void {
    this.volume.set(volume);
    // Restarts the delay, so dragging from 30 to 70 within a second sends 70 and none of the
    // positions between.
    clearTimeout(this.sendTimer);
    this.sendTimer = setTimeout(() => void this.send(), 1000);
  }

  protected step(by: number): void {
    // Keeps the result within 0 to 100: a step of 10 from 95 gives 100, and a step of -10 from 0
    // stays 0.
    const volume = Math.min(100, Math.max(0, this.volume() + by));
    // At either end nothing changes, so no request is made.
    if (volume === this.volume()) return;
    this.volume.set(volume);
    void this.send();
  }

  private async send(): Promise<void> {
    clearTimeout(this.sendTimer);
    // Marks the position as sent. Clearing the timeout alone would leave the old handle, and the
    // destroy callback would send again.
    this.sendTimer = undefined;
    const reply = await this.speakers.setVolume(this.volume());
    // An undefined reply shows no message; a toast needs an explicit failure.
    if (reply?.ok === false) this.util.presentToast(reply.message);
  }
}
