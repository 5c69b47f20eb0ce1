/*
 * Plays the piece held by `Preview` on the phone and shows its name and loading state. Setting the
 * piece renders the audio element, which makes the view query deliver its directive, and the
 * effect then starts the sound. Stopping, pausing and failing all clear the piece, which removes
 * the element again.
 */
import { ChangeDetectionStrategy, Component, effect, inject, viewChild } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { close } from 'ionicons/icons';
import { SoundDirective } from '../../components/voice/sound.directive';
import { UtilService } from '../../core/dialogs/util.service';
import { Preview } from './preview';

addIcons({ close });

/** Shows the piece that plays on the phone, with a button to stop it. */
@Component({
  selector: 'app-broadcast-preview',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon, SoundDirective],
  template: `
    @if (preview.piece(); as piece) {
      <p class="grow cut">{{ sound.playing() && !sound.loading() ? '【正在播放】' : '【加载中】' }}{{ piece.name }}</p>
      <button class="icon" aria-label="停止试听" (click)="preview.stop()">
        <ion-icon name="close" aria-hidden="true" />
      </button>
      <audio sound #sound="sound" [src]="piece.url" (pause)="preview.stop()" (failed)="fail()" (error)="fail()"></audio>
    }
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      padding-inline-start: var(--edge);
      background: var(--text);
      color: var(--surface);
    }
  `,
})
export class PreviewNotice {
  protected readonly preview = inject(Preview);
  private readonly util = inject(UtilService);
  private readonly player = viewChild(SoundDirective);

  constructor() {
    // Runs again when the element appears. Calling `play()` where the piece is set would be too
    // early, as nothing is rendered yet.
    effect(() => this.player()?.play());
  }

  protected fail(): void {
    // Clears the piece, so that the bar disappears and another preview can be started.
    this.preview.stop();
    this.util.presentToast('音源文件出错，请联系管理员');
  }
}
