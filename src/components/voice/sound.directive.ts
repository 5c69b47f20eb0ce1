import { Directive, ElementRef, inject, output, signal } from '@angular/core';
import { pauseWhenLeft } from '../media/pause-when-left';

/**
 * Plays a sound: `<audio sound #sound="sound" [src]="url"></audio>` with a button that calls `sound.toggle()`. Pauses
 * when another player starts or another page opens.
 */
@Directive({
  selector: 'audio[sound]',
  exportAs: 'sound',
  host: {
    preload: 'metadata',
    '(loadedmetadata)': 'seconds.set(audio.duration)',
    '(play)': 'playing.set(true)',
    '(playing)': 'loading.set(false)',
    '(waiting)': 'loading.set(true)',
    '(pause)': 'setStopped()',
    '(emptied)': 'setStopped()',
  },
})
export class SoundDirective {
  readonly playing = signal(false);
  readonly loading = signal(false);
  /** The length of the sound; NaN before it is known. */
  readonly seconds = signal(NaN);
  readonly failed = output<void>();
  protected readonly audio = inject<ElementRef<HTMLAudioElement>>(ElementRef).nativeElement;

  constructor() {
    pauseWhenLeft(() => this.audio);
  }

  play(): void {
    this.loading.set(true);
    // After a lost connection, the element plays nothing until the sound is loaded again.
    if (this.audio.error) this.audio.load();
    this.audio.play().catch((error: DOMException) => {
      this.setStopped();
      if (error.name !== 'AbortError') this.failed.emit();
    });
  }

  pause(): void {
    this.audio.pause();
  }

  toggle(): void {
    if (this.audio.paused) this.play();
    else this.pause();
  }

  restart(): void {
    this.audio.currentTime = 0;
    this.play();
  }

  protected setStopped(): void {
    this.playing.set(false);
    this.loading.set(false);
  }
}
