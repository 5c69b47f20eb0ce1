/*
 * Connects a video element to a URL. The effect runs again whenever the URL changes: the cleanup
 * first releases the previous source, then the new one is set as `src` or, for a stream that the
 * browser can't play itself, handed to hls.js, which is loaded on demand. Errors of the element,
 * fatal errors of the library and a failed import all end in `broken`.
 */
import { Directive, ElementRef, effect, inject, input, output } from '@angular/core';
import { pauseWhenLeft } from './pause-when-left';

/** Whether the URL is a live stream. */
export const isStream = (url: string) => /^[^?#]+\.m3u8([?#]|$)/i.test(url);

/** Plays a video or a live stream: `<video [appStream]="url">`. */
@Directive({ selector: 'video[appStream]', host: { '(error)': 'broken.emit()' } })
export class StreamDirective {
  readonly appStream = input.required<string>();
  /** Emits if the video is missing or can't be played. */
  readonly broken = output<void>();
  private readonly video = inject<ElementRef<HTMLVideoElement>>(ElementRef).nativeElement;

  constructor() {
    pauseWhenLeft(() => this.video);
    effect((onCleanup) => {
      const url = this.appStream();
      const needsLibrary = isStream(url) && !this.video.canPlayType('application/vnd.apple.mpegurl');
      let release = () => {
        this.video.removeAttribute('src');
        this.video.load();
      };
      let cleanedUp = false;
      onCleanup(() => {
        cleanedUp = true;
        release();
      });
      if (!needsLibrary) {
        this.video.src = url;
        return;
      }
      import('hls.js/light').then(
        ({ default: Hls }) => {
          // The import can finish after the URL has changed or the directive is gone. Its cleanup
          // has already run by then, so nothing would destroy a player created now.
          if (cleanedUp) return;
          const hls = new Hls();
          release = () => hls.destroy();
          hls.on(Hls.Events.ERROR, (_event, { fatal }) => fatal && this.broken.emit());
          hls.loadSource(url);
          hls.attachMedia(this.video);
        },
        () => cleanedUp || this.broken.emit(),
      );
    });
  }
}
