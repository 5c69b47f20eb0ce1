import { Directive, ElementRef, effect, inject, input, output } from '@angular/core';
import { silentWhenLeft } from './silent-when-left';

/** A live stream is known by its path alone. */
export const isStream = (url: string) => /^[^?#]+\.m3u8([?#]|$)/i.test(url);

/**
 * Plays an address in a video element: `<video [appStream]="url">`.
 * Live streams too: what a browser can't play of them by itself comes from a library, loaded when it is needed.
 */
@Directive({ selector: 'video[appStream]', host: { '(error)': 'broken.emit()' } })
export class StreamDirective {
  readonly appStream = input.required<string>();
  /** The clip is gone, or nothing here can play it. */
  readonly broken = output<void>();
  private readonly video = inject<ElementRef<HTMLVideoElement>>(ElementRef).nativeElement;

  constructor() {
    silentWhenLeft(() => this.video);
    effect((onCleanup) => {
      const url = this.appStream();
      const live = isStream(url) && !this.video.canPlayType('application/vnd.apple.mpegurl');
      let release = () => {
        this.video.removeAttribute('src');
        this.video.load();
      };
      let over = false;
      onCleanup(() => {
        over = true;
        release();
      });
      if (!live) {
        this.video.src = url;
        return;
      }
      import('hls.js/light').then(
        ({ default: Hls }) => {
          if (over) return;
          const hls = new Hls();
          release = () => hls.destroy();
          hls.on(Hls.Events.ERROR, (_event, { fatal }) => fatal && this.broken.emit());
          hls.loadSource(url);
          hls.attachMedia(this.video);
        },
        () => over || this.broken.emit(),
      );
    });
  }
}
