/*
 * Shows a square preview for a URL or for a local file that isn't uploaded yet. Both inputs are
 * reduced to one address, which goes to `attachmentImage` together with the video flag. The
 * template shows the resulting image, or an icon while there is none.
 */
import { ChangeDetectionStrategy, Component, DestroyRef, computed, inject, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { imageOutline, play } from 'ionicons/icons';
import { VIDEO, getMediaType } from '../../core/device/media-kinds';
import { attachmentImage } from './attachment-image';

addIcons({ imageOutline, play });

/** A square thumbnail of a picture or a video, with a placeholder if there is nothing to show. */
@Component({
  selector: 'app-thumbnail',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon],
  template: `
    @if (image.source(); as address) {
      <img [src]="address" alt="" loading="lazy" decoding="async" (error)="image.failed()" />
    } @else if (!isVideo() || !playIcon()) {
      <ion-icon name="image-outline" aria-hidden="true" />
    }
    @if (isVideo() && playIcon()) {
      <span><ion-icon name="play" aria-hidden="true" /></span>
    }
  `,
  styles: `
    :host {
      position: relative;
      display: grid;
      place-items: center;
      aspect-ratio: 1;
      border-radius: 8px;
      background: var(--ground);
      color: var(--text-soft);
      font-size: 28px;
      overflow: hidden;
    }
    img {
      position: absolute;
      width: 100%;
      height: 100%;
      object-fit: cover;
    }
    span {
      position: absolute;
      display: grid;
      place-items: center;
      width: 36px;
      height: 36px;
      border-radius: 50%;
      background: var(--shade);
      color: #fff;
      font-size: 20px;
    }
  `,
})
export class ThumbnailComponent {
  readonly url = input<string | File>();
  /**
   * If this is false, a video without an image gets the picture placeholder instead of the play
   * icon.
   */
  readonly playIcon = input(true);

  /**
   * Each call of `createObjectURL` returns a new URL. Because a computed signal caches its value,
   * the image and the cleanup in the constructor get the same one for a given file.
   */
  private readonly address = computed(() => {
    const url = this.url();
    return url instanceof File ? URL.createObjectURL(url) : url;
  });
  /**
   * The object URL of a file doesn't contain the file's name, so the type is taken from
   * `File.name`, not from `address`.
   */
  protected readonly isVideo = computed(() => {
    const url = this.url();
    return getMediaType(url instanceof File ? url.name : url) === VIDEO;
  });
  protected readonly image = attachmentImage(this.address, this.isVideo);

  constructor() {
    inject(DestroyRef).onDestroy(() => URL.revokeObjectURL(this.address() ?? ''));
  }
}
