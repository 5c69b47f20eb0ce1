import { Injectable, inject } from '@angular/core';
import { VIDEO, getMediaType } from '../../core/device/media-kinds';
import { NavService } from '../../core/navigation/nav.service';

/** Shows pictures and videos full-screen. */
@Injectable({ providedIn: 'any' })
export class PreviewService {
  private readonly nav = inject(NavService);

  /** Plays `urls[index]` if it is a video. Otherwise, shows this picture in a gallery of all pictures in `urls`. */
  show(urls: readonly string[], index = 0): void {
    const url = urls[index];
    if (url === undefined) return;
    if (getMediaType(url) === VIDEO) return this.playVideo(url);
    const photos = urls.filter((one) => getMediaType(one) !== VIDEO).map((one) => ({ url: one }));
    const initialSlide = urls.slice(0, index).filter((one) => getMediaType(one) !== VIDEO).length;
    void this.nav.modal('GallerModalPage', { photos, initialSlide }, { cssClass: 'bare' });
  }

  playVideo(url: string): void {
    void this.nav.modal('VideoModalPage', { url }, { cssClass: 'bare' });
  }
}
