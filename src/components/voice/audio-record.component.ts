import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  booleanAttribute,
  computed,
  effect,
  inject,
  input,
  model,
} from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { close, mic, refresh } from 'ionicons/icons';
import type { Recording } from '../../core/device/recorder';
import { UtilService } from '../../core/dialogs/util.service';
import { UploadService } from '../../core/files/upload.service';
import { NavService } from '../../core/navigation/nav.service';
import { Appendzero } from '../../core/texts/times';
import { Upload, uploadsFor, type Uploads } from '../media/uploads';
import { AudioPlayComponent } from './audio-play.component';
import { clockText } from './durations';
import { Microphone, MIN_SECONDS, TOO_SHORT } from './microphone';

addIcons({ close, mic, refresh });

export interface VoiceNote {
  url: string;
  /** Seconds, "m:s" or "h:m:s". */
  duration: string;
  /** In bytes. */
  size?: number;
}

const MAX_SECONDS = 60;
const FAILED = '录音保存失败，请重试';

/**
 * A button that records a voice note while it is held: `<app-audio-record [(note)]="voice" />`. An `action` with a
 * cover waits for the upload.
 */
@Component({
  selector: 'app-audio-record',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon, AudioPlayComponent],
  providers: [Microphone],
  templateUrl: './audio-record.component.html',
  styleUrl: './audio-record.component.css',
})
export class AudioRecordComponent {
  readonly note = model<VoiceNote | undefined>();
  /**
   * Used instead of `note`, for uploads that continue after this component is destroyed. The page must call
   * `waitForUploads` for them.
   */
  readonly uploads = input<Uploads<VoiceNote>>();
  readonly allowDelete = input(true);
  readonly label = input('按住说话');
  /** Whether notes can be shorter than 2 seconds or longer than 60 seconds. */
  readonly unlimited = input(false, { transform: booleanAttribute });

  private readonly microphone = inject(Microphone);
  protected readonly recording = computed(() => this.microphone.state() === 'recording');
  private readonly ownUploads = uploadsFor(
    () => {
      const note = this.note();
      return note ? [note] : [];
    },
    ([note]) => this.note.set(note),
  );
  private readonly usedUploads = computed(() => this.uploads() ?? this.ownUploads);
  protected readonly upload = computed(() => this.usedUploads()()[0]);
  protected readonly speakText = computed(() =>
    this.upload()?.running() ? '上传中请稍后' : this.recording() ? '请说话' : this.label(),
  );

  private readonly uploadService = inject(UploadService);
  private readonly nav = inject(NavService);
  private readonly util = inject(UtilService);
  private release?: () => void;
  /**
   * Resolves when the recording must end. Replaced if the user presses the button again before the microphone is ready.
   */
  private released?: Promise<void>;
  private destroyed = false;

  constructor() {
    effect(() => {
      if (this.microphone.state() === 'paused') this.release?.();
    });
    inject(DestroyRef).onDestroy(() => {
      this.destroyed = true;
      this.ownUploads.set([]);
      this.release?.();
    });
  }

  /** Records nothing if the button is released before the microphone is ready. */
  protected async startRecord(event: PointerEvent): Promise<void> {
    if (this.release || this.upload()) return;
    const all = this.usedUploads();
    (event.currentTarget as Element).setPointerCapture(event.pointerId);
    this.released = new Promise<void>((resolve) => (this.release = resolve)).then(() => (this.release = undefined));
    if (!(await this.microphone.start('语音功能需要开启麦克风权限'))) return;
    if (!this.release) {
      void this.microphone.discard();
      this.util.presentToast('请按住说话');
      return;
    }
    const limit = this.unlimited() ? undefined : setTimeout(this.release, MAX_SECONDS * 1000);
    const { released } = this;
    const { seconds } = this.microphone;
    void this.nav.modal('RecordingModalPage', { finished: released, seconds }, { cssClass: 'bare' });
    await released;
    clearTimeout(limit);
    if (this.destroyed) return;
    const recording = this.microphone.finish(FAILED).finally(() => this.microphone.discard());
    // Doesn't wait for `recording`, so that a request sent in the meantime waits for this upload.
    const upload = new Upload(async () => {
      const recorded = await recording;
      if (recorded.ok && (this.unlimited() || recorded.data.seconds >= MIN_SECONDS)) return this.save(recorded.data);
      all.set([]);
      const message = recorded.ok ? TOO_SHORT : recorded.message;
      this.util.presentToast(message);
      throw new Error(message);
    });
    all.set([upload]);
    await this.uploadAudio(upload, all);
  }

  protected stopRecord(): void {
    this.release?.();
  }

  protected async uploadAudio(upload: Upload<VoiceNote>, all = this.usedUploads()): Promise<void> {
    if (!(await upload.send()) && !this.destroyed && all().includes(upload)) this.util.presentToast(FAILED);
  }

  /** Removes the voice note. */
  protected setDefault(): void {
    this.usedUploads().set([]);
  }

  private async save({ sound, seconds }: Recording): Promise<VoiceNote> {
    const reply = await this.uploadService.send(sound);
    if (!reply.ok) throw new Error(reply.message);
    const { url, mediaDuration, fileSize: size } = reply.data;
    // The service sends 0 if it hasn't measured the length.
    const measured = Number(mediaDuration) === 0 ? '' : mediaDuration;
    const recorded = this.unlimited() ? clockText(seconds) : Appendzero(Math.min(Math.floor(seconds), MAX_SECONDS));
    return { url, duration: `${measured || recorded}`, size };
  }
}
