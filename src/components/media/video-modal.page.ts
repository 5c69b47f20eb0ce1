/*
 * Plays one video on a page of its own and closes the page when playback fails. The URL goes
 * through `StreamDirective`, so live streams work here as well as plain files. The start time
 * appended in the template doesn't hide a stream from `isStream`, which accepts a "#" right after
 * ".m3u8".
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { close } from 'ionicons/icons';
import { UtilService } from '../../core/dialogs/util.service';
import { Page } from '../../core/navigation/page';
import { StreamDirective } from './stream.directive';

addIcons({ close });

/** A full-screen player for one video, with the browser's own controls. */
@Component({
  selector: 'app-video-modal-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon, StreamDirective],
  template: `
    <!-- "#t=0.5" skips the black frame with which many videos begin. -->
    <video [appStream]="url() + '#t=0.5'" controls autoplay playsinline preload="metadata" (broken)="broken()"></video>
    <button class="icon" aria-label="关闭" (click)="page.close()"><ion-icon name="close" aria-hidden="true" /></button>
  `,
  styles: `
    :host {
      padding: 0 env(safe-area-inset-right) env(safe-area-inset-bottom) env(safe-area-inset-left);
      background: #000;
    }
    video {
      width: 100%;
      height: 100%;
    }
    button {
      position: absolute;
      top: calc(4px + env(safe-area-inset-top));
      left: calc(4px + env(safe-area-inset-left));
      border-radius: 50%;
      background: var(--shade);
      color: #fff;
    }
  `,
})
export class VideoModalPage {
  readonly url = input('');
  readonly page = inject<Page<void>>(Page);
  private readonly util = inject(UtilService);

  /**
   * The toast is requested before the page closes, because the player disappears with the page and
   * couldn't show a message itself. The promise of `close` is deliberately not awaited.
   */
  protected broken(): void {
    this.util.presentToast('视频已被删除');
    void this.page.close();
  }
}
