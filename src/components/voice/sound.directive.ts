import { Directive, ElementRef, inject, output, signal } from '@angular/core';
import { silentWhenLeft } from '../media/silent-when-left';

/**
 * A sound that is heard on the phone, with the controls that its page draws around it:
 * `<audio sound #sound="sound" [src]="url"></audio>` and a button that calls `sound.toggle()`. It falls silent when
 * another one starts, and with its page.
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
    '(pause)': 'halted()',
    '(emptied)': 'halted()',
  },
})
export class SoundDirective {
  readonly playing = signal(false);
  /** It has been started and isn't heard yet. */
  readonly loading = signal(false);
  /** Its length, once it is known. */
  readonly seconds = signal(NaN);
  /** It can't be played. */
  readonly failed = output<void>();
  protected readonly audio = inject<ElementRef<HTMLAudioElement>>(ElementRef).nativeElement;

  constructor() {
    silentWhenLeft(() => this.audio);
  }

  /** Goes on where it was paused. */
  play(): void {
    this.loading.set(true);
    // What a lost connection has spoilt is fetched anew: by itself it would stay silent.
    if (this.audio.error) this.audio.load();
    this.audio.play().catch((error: DOMException) => {
      this.halted();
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

  protected halted(): void {
    this.playing.set(false);
    this.loading.set(false);
  }
}
