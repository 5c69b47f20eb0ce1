/*
 * Records a message in a sheet, lets the user pause and resume it, and saves it under a chosen
 * name. The state of the `Microphone`, provided here for this component, drives the rest: the
 * clock, the available buttons and the question before leaving. Saving finishes the recording,
 * uploads the sound and then registers its URL, and stops at the first step that fails.
 */
import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, effect, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { mic, pause, save, trash } from 'ionicons/icons';
import { Microphone } from '../../components/voice/microphone';
import { UtilService } from '../../core/dialogs/util.service';
import { UploadService } from '../../core/files/upload.service';
import { Page } from '../../core/navigation/page';
import { action } from '../../core/requests/action';
import type { Reply } from '../../core/requests/api.service';
import { clockTime, ionDateFormate } from '../../core/texts/times';
import { BroadcastService, withMessages } from './broadcast.service';

addIcons({ mic, pause, save, trash });

const FAILED = '录音保存失败，请重试';

/** The sheet to record and save a message for the loudspeakers. */
@Component({
  selector: 'app-recording-studio-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DatePipe, IonIcon],
  providers: [Microphone],
  templateUrl: './recording-studio.page.html',
  styleUrls: ['./recording.css', './recording-studio.page.css'],
})
export class RecordingStudioPage {
  readonly page = inject<Page<void>>(Page);
  protected readonly microphone = inject(Microphone);
  private readonly broadcast = inject(BroadcastService);
  private readonly uploads = inject(UploadService);
  private readonly util = inject(UtilService);

  protected readonly today = new Date();
  protected readonly clock = computed(() => clockTime(this.microphone.seconds()));
  protected readonly isRecording = computed(() => this.microphone.state() === 'recording');

  protected readonly saveAs = action((name: string) => this.store(name), {
    cover: '保存中',
    // Runs after a successful save. A failed upload doesn't discard the recording here.
    done: () => {
      void this.microphone.discard();
      this.util.presentToast('保存成功');
    },
  });

  /** Whether a recording can be saved or deleted. */
  protected readonly hasRecording = computed(
    () => ['paused', 'finished'].includes(this.microphone.state()) && !this.saveAs.busy(),
  );

  constructor() {
    effect(() => {
      // Read in the effect, so the question is installed when a recording begins and removed when
      // the microphone is idle again.
      const empty = this.microphone.state() === 'idle';
      // Leaving the page deletes the recording.
      this.page.askBeforeLeaving(empty ? undefined : () => this.confirmDiscard());
    });
    // Pauses when the page is covered or left, so that recording doesn't go on out of sight. What
    // was recorded so far can be resumed.
    effect(() => {
      if (this.isRecording() && !this.page.shown()) void this.microphone.pause();
    });
  }

  protected async toggleRecording(): Promise<void> {
    const { microphone } = this;
    // The recording is being finished and uploaded, so its state must not be changed now.
    if (this.saveAs.busy()) return this.util.presentToast('保存中');
    if (this.isRecording()) {
      await microphone.pause();
      this.util.presentToast('暂停录音');
    } else if (microphone.state() === 'paused') {
      // The toast depends on the result, so it doesn't announce a recording that failed to resume.
      if (await microphone.resume()) this.util.presentToast('继续录音');
    } else {
      if (this.hasRecording()) await this.discard();
      await microphone.start('录音功能需要开启麦克风权限');
    }
  }

  protected async discard(): Promise<void> {
    if (await this.confirmDiscard()) await this.microphone.discard();
  }

  protected async save(): Promise<void> {
    // Proposes a name with the current time down to the second, such as "新录音 2024-05-06 070809",
    // so that names proposed at different seconds differ.
    const proposed = `新录音 ${ionDateFormate(new Date(), 'yyyy-MM-dd HHmmss')}`;
    const name = await this.util.askForText('录音文件名称', proposed, { header: '录音文件' });
    // Undefined means that no name was given, and the recording stays as it is.
    if (name !== undefined) await this.saveAs.run(name);
  }

  protected close(): void {
    // Closes just when nothing is recorded; in other states the call has no effect.
    if (this.microphone.state() === 'idle') void this.page.close();
  }

  private confirmDiscard(): Promise<boolean> {
    return this.util.ask({ header: '删除录音', message: '你确认删除该录音吗？', cancel: '取消' });
  }

  /**
   * Returns the reply of the failed step, or that of `addRecording()`, so that `saveAs` handles
   * them all alike.
   */
  private async store(recordName: string): Promise<Reply<unknown> | undefined> {
    const recorded = await this.microphone.finish(FAILED);
    if (!recorded.ok) {
      void this.microphone.discard();
      return recorded;
    }
    const upload = this.uploads.send(recorded.data.sound);
    const stored = await withMessages(upload, '保存失败，错误信息：连接失败', FAILED);
    // Without a stored file there is no URL to register.
    if (!stored.ok) return stored;
    const { url: recordUrl, mediaDuration } = stored.data;
    // Prefers the duration from the upload. A missing, zero or non-numeric value is falsy after
    // `Number()`, and the seconds counted by the microphone are used: "12" gives 12, while
    // undefined gives NaN and so the counted 15.
    const recordLength = Number(mediaDuration) || this.microphone.seconds();
    return this.broadcast.addRecording({ recordName, recordUrl, recordLength });
  }
}
