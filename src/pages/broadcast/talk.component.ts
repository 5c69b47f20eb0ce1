/*
 * Records a message of up to a minute and sends it to the loudspeakers as soon as it is stopped.
 * The first tap fetches the targets and starts the microphone; the second tap, or the time limit,
 * finishes the recording, uploads it and has its URL played on those targets. A recording that is
 * interrupted or whose page is no longer shown is thrown away instead of sent. `busy` covers both
 * recording and sending.
 */
import { ChangeDetectionStrategy, Component, computed, effect, inject, untracked } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { mic, stop } from 'ionicons/icons';
import { Microphone } from '../../components/voice/microphone';
import { UtilService } from '../../core/dialogs/util.service';
import { UploadService } from '../../core/files/upload.service';
import { Page } from '../../core/navigation/page';
import { action } from '../../core/requests/action';
import type { Reply } from '../../core/requests/api.service';
import { clockTime } from '../../core/texts/times';
import { broadcastTargets } from './broadcast-targets';
import { withMessages } from './broadcast.service';
import { Loudspeakers } from './loudspeakers';
import { Preview } from './preview';

addIcons({ mic, stop });

/**
 * Reaching this limit stops and sends the message, just as a tap would.
 */
const MAX_SECONDS = 60;
const FAILED = '录音发送失败，请重试';

/** Records a voice message, and plays it on the loudspeakers. */
@Component({
  selector: 'app-broadcast-talk',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon],
  providers: [Microphone],
  template: `
    <p class="clock" role="timer" aria-label="录音时长" [class.running]="isRecording()">{{ clock() }}</p>
    <button
      class="record"
      [class.running]="isRecording()"
      [attr.aria-disabled]="sending.busy()"
      (click)="toggleRecording()"
    >
      <ion-icon [name]="isRecording() ? 'stop' : 'mic'" aria-hidden="true" />
      {{ isRecording() ? '停止' : '开始' }}
    </button>
    <p class="soft" aria-live="polite">{{ sending.busy() ? '广播发送中...' : '' }}</p>
  `,
  styleUrl: './recording.css',
  styles: `
    /* Aligned to the bottom, so that the button stays in place when the terminals above are folded. */
    :host {
      display: grid;
      align-content: end;
      justify-items: center;
      gap: 24px;
      min-height: 100%;
      padding: 24px var(--edge);
    }
    .soft {
      min-height: 24px;
    }
    :host([hidden]) {
      display: none;
    }
  `,
})
export class BroadcastTalk {
  private readonly microphone = inject(Microphone);
  private readonly preview = inject(Preview);
  private readonly speakers = inject(Loudspeakers);
  private readonly uploads = inject(UploadService);
  private readonly util = inject(UtilService);
  private readonly getTargets = broadcastTargets();

  /** While a recording starts or runs, `BroadcastPage` locks its tabs to keep the stop button visible. */
  readonly microphoneInUse = computed(() => this.microphone.state() !== 'idle');
  protected readonly isRecording = computed(() => this.microphone.state() === 'recording');
  /**
   * Stays true between the end of the recording and the end of the request, when the microphone
   * may already be idle.
   */
  readonly busy = computed(() => this.microphoneInUse() || this.sending.busy());
  protected readonly clock = computed(() => clockTime(this.microphone.seconds()));
  protected readonly sending = action((terminals: readonly string[]) => this.send(terminals), {
    cover: null,
    done: () => this.util.presentToast('广播发送成功'),
  });
  /**
   * The targets fetched when the recording started. The message goes to these even if the choice
   * changes while the user speaks.
   */
  private terminals: readonly string[] = [];

  constructor() {
    const page = inject(Page);
    effect(() => {
      // Follows the seconds and ends the recording at 60. The call is untracked, so that signals
      // read inside `toggleRecording()` don't become dependencies of this effect.
      if (this.isRecording() && this.microphone.seconds() >= MAX_SECONDS) untracked(() => void this.toggleRecording());
    });
    effect(() => {
      // Discards an interrupted message: half a message could mean the opposite.
      const interrupted = this.microphone.state() === 'paused';
      // Also covers a microphone that is still starting, because `microphoneInUse` is true in any
      // state but idle.
      if (interrupted || (this.microphoneInUse() && !page.shown())) void this.microphone.discard();
    });
  }

  protected async toggleRecording(): Promise<void> {
    const { microphone, sending, util } = this;
    // A tap during a recording means stop and send, so the targets are not asked for again.
    if (this.isRecording()) return sending.run(this.terminals);
    const terminals = await this.getTargets();
    // Without targets no recording starts, so the user doesn't speak a message that can't be
    // delivered.
    if (!terminals) return;
    // Checked after the wait, since an earlier message may still be on its way. Starting now would
    // also overwrite `terminals`.
    if (sending.busy()) return util.presentToast('广播讲话正在发送中，请稍等');
    this.terminals = terminals;
    // The microphone would record the preview.
    this.preview.stop();
    await microphone.start('录音功能需要开启麦克风权限');
  }

  private async send(terminals: readonly string[]): Promise<Reply<unknown> | undefined> {
    // Called before `discard()`, because the recording has to be finished before it is thrown
    // away. The promise is kept and awaited afterwards.
    const finished = this.microphone.finish(FAILED);
    // Releases the recording before the upload, so a message that fails to send isn't kept and has
    // to be spoken again.
    void this.microphone.discard();
    const spoken = await finished;
    if (!spoken.ok) return spoken;
    const upload = this.uploads.send(spoken.data.sound);
    // Supplies the texts for a failed upload, so that the user reads about sending rather than
    // about a file.
    const stored = await withMessages(upload, '发送失败，错误代码：连接失败', FAILED);
    // The loudspeakers get the URL of the stored sound, so the upload must succeed before
    // `speak()` is called.
    return stored.ok ? this.speakers.speak(stored.data.url, terminals) : stored;
  }
}
