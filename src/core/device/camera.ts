import { deviceService } from './device';

export interface Clip {
  file: File;
  seconds?: number;
}

/** The phone's camera and album. If the user closes them without a file, the result is undefined or an empty list. */
export interface Camera {
  photo(): Promise<File | undefined>;
  clip(): Promise<Clip | undefined>;
  /** Lets the user choose pictures from the album, and also clips if `withClips` is true. Compresses nothing. */
  choose(limit: number, withClips: boolean): Promise<File[]>;
  /** Saves a picture to the album with this name, which is created if it doesn't exist. */
  save(picture: Blob, album: string): Promise<void>;
}

/**
 * The longer side in pixels and the JPEG quality of photos: enough to read a sign, and small enough for a slow network.
 */
export const PHOTO = { side: 1024, quality: 0.5 };

export const CAMERA = deviceService<Camera>(
  'camera',
  () => import('./camera.phone').then((m) => new m.PhoneCamera()),
  () => import('./camera.browser').then((m) => new m.BrowserCamera()),
);
