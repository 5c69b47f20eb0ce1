import { ChangeDetectionStrategy, Component, computed, inject, input, linkedSignal } from '@angular/core';
import { DomSanitizer } from '@angular/platform-browser';
import { IonContent } from '@ionic/angular/ion-content';
import { StreamDirective, isStream } from '../../components/media/stream.directive';
import { loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { Page } from '../../core/navigation/page';
import { webUrl, withQuery } from '../../core/texts/texts';
import { CameraService, type Camera } from './camera.service';

const CONNECTING = '正在连接设备...';
const UNREACHABLE = '连接失败：监控点标识有误或设备不在线';

/** The live picture of a camera: a video stream, or a web page that shows the picture. */
@Component({
  selector: 'app-live-view-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, PageHeader, StreamDirective],
  template: `
    <ion-header heading="校园监控" />
    <ion-content>
      <div class="picture">
        @if (stream(); as url) {
          <video
            controls
            autoplay
            playsinline
            [appStream]="url"
            [class.hidden]="state()"
            (loadeddata)="state.set('')"
            (playing)="state.set('')"
            (broken)="state.set(interrupted)"
            (ended)="state.set(interrupted)"
          ></video>
        } @else if (frame()) {
          <iframe
            allow="autoplay; fullscreen"
            sandbox="allow-scripts allow-same-origin allow-forms"
            [title]="data().name || '校园监控'"
            [src]="frame()"
          ></iframe>
        }
        @if (state()) {
          <p role="status">{{ state() }}</p>
          @if (state() !== connecting) {
            <button class="second" (click)="picture.reload()">重新连接</button>
          }
        }
      </div>
      <h2>【{{ data().name }}】</h2>
    </ion-content>
  `,
  styles: `
    .picture {
      position: relative;
      display: grid;
      align-content: center;
      justify-items: center;
      gap: var(--gap);
      height: 240px;
      padding: var(--edge);
      background: #000;
      color: #fff;
      text-align: center;
    }
    video,
    iframe {
      position: absolute;
      width: 100%;
      height: 100%;
      border: 0;
    }
    iframe {
      background: var(--surface);
    }
    .hidden {
      visibility: hidden;
    }
    .second {
      width: auto;
    }
    h2 {
      padding: var(--gap) var(--edge);
      text-align: center;
    }
  `,
})
export class LiveViewPage {
  readonly data = input<Camera>({});

  private readonly cameras = inject(CameraService);
  private readonly sanitizer = inject(DomSanitizer);
  protected readonly page = inject(Page);
  protected readonly connecting = CONNECTING;
  /** Replaces a failed or ended stream, whose last picture would look live. */
  protected readonly interrupted = '数据请求失败';

  protected readonly picture = loaded(this.data, (camera) => this.cameras.liveVideo(camera));
  /**
   * Whether the player is removed: during a load, and while the page isn't `shown`. Afterwards, a new player starts
   * with the live picture.
   */
  private readonly isPaused = computed(() => this.picture.loading() || !this.page.shown());
  private readonly url = computed(() => (this.isPaused() ? '' : (this.picture.data()?.url ?? '')));
  protected readonly stream = computed(() => isStream(this.url()) && this.url());
  protected readonly frame = computed(() => {
    const url = webUrl(this.url());
    // Appends the parameter as text, so that it stands at the very end, even if the address contains a "#".
    return url && this.sanitizer.bypassSecurityTrustResourceUrl(withQuery(url.href, 'aspect=fullscreen'));
  });
  /** The message in place of the picture, if any. */
  protected readonly state = linkedSignal(() => {
    const { message, refusalCode } = this.picture;
    if (this.isPaused()) return CONNECTING;
    if (message()) return refusalCode() ? UNREACHABLE : message();
    if (this.stream()) return CONNECTING;
    return this.frame() ? '' : UNREACHABLE;
  });
}
