/*
 * Holds the state of a video player with its own controls. The methods that take the video element
 * copy its state into signals or act on it, so the element remains the source of truth for
 * playing, position and duration. The control bar hides through one shared timer, which each call
 * of `showBar` restarts.
 */
import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  computed,
  inject,
  input,
  linkedSignal,
  signal,
} from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { downloadOutline, pause, play, volumeHigh, volumeMute } from 'ionicons/icons';
import { DownloadService } from '../../core/files/download.service';
import { UtilService } from '../../core/dialogs/util.service';
import { StreamDirective } from './stream.directive';
import { getVideoCoverImage } from './attachment-image';

addIcons({ downloadOutline, pause, play, volumeHigh, volumeMute });

/** A video player inside a page: `<app-vg-video [videoUrl]="address" />`. */
@Component({
  selector: 'app-vg-video',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon, StreamDirective],
  templateUrl: './vg-video.component.html',
  styleUrl: './vg-video.component.css',
})
export class VgVideoComponent {
  readonly videoUrl = input.required<string>();
  readonly allowDownload = input(true);

  protected readonly poster = computed(() => getVideoCoverImage(this.videoUrl()));
  protected readonly playing = signal(false);
  protected readonly waiting = signal(false);
  /**
   * Can be set to true for a failed video, and falls back to false as soon as `videoUrl` changes,
   * so that a new video starts without the old error.
   */
  protected readonly broken = linkedSignal({ source: this.videoUrl, computation: () => false });
  protected readonly isVolume = signal(true);
  protected readonly position = signal(0);
  protected readonly duration = signal(0);
  protected readonly buffered = signal(0);
  protected readonly barShown = signal(true);
  private readonly util = inject(UtilService);
  private readonly downloads = inject(DownloadService);
  private hideTimer?: ReturnType<typeof setTimeout>;

  constructor() {
    inject(DestroyRef).onDestroy(() => clearTimeout(this.hideTimer));
  }

  protected toggle(video: HTMLVideoElement): void {
    // `play()` returns a promise that is rejected if playback can't start or is interrupted by a
    // pause. Without the `catch`, that would be an unhandled rejection.
    if (!video.paused) video.pause();
    // If the video is broken, the template shows a message.
    else video.play().catch((error) => console.debug('video:', error));
  }

  protected updatePlaying(video: HTMLVideoElement): void {
    this.playing.set(!video.paused);
    this.showBar();
  }

  protected showBar(): void {
    this.barShown.set(true);
    clearTimeout(this.hideTimer);
    // `playing` is read when the timer fires, not when it starts: a video paused within this
    // second keeps its bar.
    this.hideTimer = setTimeout(() => this.barShown.set(!this.playing()), 1000);
  }

  protected updateProgress({ currentTime, duration, buffered }: HTMLVideoElement): void {
    this.position.set(currentTime);
    // The duration is NaN before the metadata is loaded and Infinity for a live stream; both
    // become 0.
    this.duration.set(Number.isFinite(duration) ? duration : 0);
    // Takes the end of the last buffered range. After a seek with the ranges 0–10 and 30–45, this
    // is 45.
    this.buffered.set(buffered.length ? buffered.end(buffered.length - 1) : 0);
  }

  protected seek(video: HTMLVideoElement, to: string): void {
    video.currentTime = Number(to);
    this.showBar();
  }

  /**
   * Minutes aren't split into hours: 125.7 gives "2:05", and 3661 gives "61:01".
   */
  protected clock(seconds: number): string {
    const whole = Math.floor(seconds);
    return `${Math.floor(whole / 60)}:${`${whole % 60}`.padStart(2, '0')}`;
  }

  protected async download(): Promise<void> {
    const agreed = await this.util.ask({
      header: '下载视频',
      message: '将本视频下载到手机',
      cancel: '取消',
      ok: '下载',
    });
    if (agreed) await this.downloads.downloadFile(this.videoUrl());
  }
}
