/*
 * Works out the label and relative width of a voice note's play button, and reports failed
 * playback in a toast. A given `duration` takes precedence over the measured length in both label
 * and width.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { UtilService } from '../../core/dialogs/util.service';
import { audioDurationTimeFormat } from '../../core/texts/times';
import { durationToSec } from './durations';
import { SoundDirective } from './sound.directive';

/**
 * Notes of this length or longer get the full width.
 */
const FULL_WIDTH_SECONDS = 60;

/** A button that plays a voice note: `<app-audio-play [url]="record().audio" [duration]="record().audioLength" />`. */
@Component({
  selector: 'app-audio-play',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [SoundDirective],
  templateUrl: './audio-play.component.html',
  styleUrl: './audio-play.component.css',
})
export class AudioPlayComponent {
  readonly url = input.required<string>();
  /** Seconds, "m:s" or "h:m:s". If missing, the player measures the length. */
  readonly duration = input<string | number | null>();

  private readonly util = inject(UtilService);

  /**
   * A given "12" is shown as "12〞"; null, 0 or an empty string falls back to the measured length.
   */
  protected durationText(measured: number): string {
    return this.duration() ? `${this.duration()}〞` : audioDurationTimeFormat(measured);
  }

  /**
   * Returns a share of the full width, at most 1: 15 seconds give 0.25, and "1:30" gives 90 / 60,
   * capped at 1. `|| 0` turns NaN into 0, which `Math.min` would otherwise pass on.
   */
  protected relativeWidth(measured: number): number {
    return Math.min((this.duration() ? durationToSec(this.duration()) : measured) / FULL_WIDTH_SECONDS || 0, 1);
  }

  protected failed(): void {
    this.util.presentToast('语音播放失败');
  }
}
