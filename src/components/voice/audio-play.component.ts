import {
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  computed,
  inject,
  input,
  signal,
  viewChild,
} from '@angular/core';
import { audioDurationTimeFormat } from '../../core/times';
import { UtilService } from '../../core/util.service';
import { silentWhenLeft } from '../media/silent-when-left';
import { durationToSec } from './durations';

/** The note that fills its row, in seconds. */
const LONGEST = 60;

/** A voice note: `<app-audio-play [url]="record().audio" [duration]="record().audioLength" />`. A tap plays it or stops it. */
@Component({
  selector: 'app-audio-play',
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './audio-play.component.html',
  styleUrl: './audio-play.component.css',
})
export class AudioPlayComponent {
  readonly url = input.required<string>();
  /** As seconds, m:s or h:m:s. Without it the note is measured. */
  readonly duration = input<string | number | null>();

  protected readonly playing = signal(false);
  protected readonly measured = signal(NaN);
  protected readonly text = computed(() =>
    this.duration() ? `${this.duration()}〞` : audioDurationTimeFormat(this.measured()),
  );
  protected readonly share = computed(() => {
    const seconds = this.duration() ? durationToSec(this.duration()) : this.measured();
    return Math.min((seconds || 0) / LONGEST, 1);
  });
  private readonly audio = viewChild.required<ElementRef<HTMLAudioElement>>('audio');
  private readonly util = inject(UtilService);

  constructor() {
    silentWhenLeft(() => this.audio().nativeElement);
  }

  protected toggle(): void {
    const audio = this.audio().nativeElement;
    if (!audio.paused) {
      audio.pause();
      return;
    }
    audio.currentTime = 0;
    audio.play().catch((error: DOMException) => {
      if (error.name !== 'AbortError') this.util.presentToast('语音播放失败');
    });
  }
}
