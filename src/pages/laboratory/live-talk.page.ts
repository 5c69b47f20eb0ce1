import { ChangeDetectionStrategy, Component, DestroyRef, effect, inject, signal, untracked } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { mic } from 'ionicons/icons';
import { PageHeader } from '../../components/page/page-header.component';
import { PermissionService } from '../../core/dialogs/permission.service';
import { UtilService } from '../../core/dialogs/util.service';
import { Page } from '../../core/navigation/page';
import { clockTime } from '../../core/texts/times';

addIcons({ mic });

const PIECE_MS = 3000;

/** Page to test live speech. The recorded speech isn't sent anywhere yet. */
@Component({
  selector: 'app-live-talk-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, IonIcon, PageHeader],
  template: `
    <ion-header heading="广播喊话" />
    <ion-content>
      <p class="time">{{ clockTime(seconds()) }}</p>
      <button
        aria-label="喊话"
        [class.speaking]="recorder()"
        [attr.aria-pressed]="!!recorder()"
        (click)="recorder() ? stop() : start()"
      >
        <ion-icon name="mic" aria-hidden="true" />
      </button>
      <p role="status">{{ recorder() ? '已连接，请讲话' : '' }}</p>
    </ion-content>
  `,
  styles: `
    ion-content {
      text-align: center;
    }
    .time {
      margin: 64px 0;
      font-size: 44px;
      font-variant-numeric: tabular-nums;
    }
    button {
      width: 144px;
      height: 144px;
      margin-bottom: 32px;
      border-radius: 50%;
      background: var(--blue);
      color: #fff;
      font-size: 64px;
    }
    .speaking {
      background: var(--red);
      animation: breathe 1.2s ease-in-out infinite alternate;
    }
    @keyframes breathe {
      to {
        box-shadow: 0 0 0 20px var(--red-soft);
      }
    }
  `,
})
export class LiveTalkPage {
  protected readonly clockTime = clockTime;
  private readonly page = inject(Page);
  private readonly util = inject(UtilService);
  protected readonly recorder = signal<MediaRecorder | undefined>(undefined);
  protected readonly seconds = signal(0);
  private timer?: ReturnType<typeof setInterval>;

  constructor() {
    void inject(PermissionService).requestRecord();
    effect(() => {
      if (!this.page.shown()) untracked(() => this.stop());
    });
    inject(DestroyRef).onDestroy(() => this.stop());
  }

  protected async start(): Promise<void> {
    const uncover = this.util.presentLoading('正在连接');
    try {
      const recorder = new MediaRecorder(await navigator.mediaDevices.getUserMedia({ audio: true }));
      this.stop();
      this.recorder.set(recorder);
      recorder.start(PIECE_MS);
      this.timer = setInterval(() => this.seconds.update((seconds) => seconds + 1), 1000);
    } catch (error) {
      console.debug('microphone:', error);
      this.stop();
      if (this.page.shown()) this.util.presentToast('抱歉：暂不支持您的手机系统');
    }
    if (!uncover() || !this.page.shown()) this.stop();
  }

  protected stop(): void {
    clearInterval(this.timer);
    this.seconds.set(0);
    const recorder = this.recorder();
    this.recorder.set(undefined);
    recorder?.stream.getTracks().forEach((track) => track.stop());
  }
}
