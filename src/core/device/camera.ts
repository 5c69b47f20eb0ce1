import { deviceService } from './device';

export interface Clip {
  file: File;
  /** The length of the clip, if the phone reports it. */
  seconds?: number;
}

/** The phone's camera and album. Closing them without a file is no failure. */
export interface Camera {
  photo(): Promise<File | undefined>;
  clip(): Promise<Clip | undefined>;
  /** Lets the user choose pictures from the album, and also clips if `withClips` is true. Doesn't compress them. */
  choose(limit: number, withClips: boolean): Promise<File[]>;
  /** Saves a picture to the album with this name, which is created if it doesn't exist. */
  save(picture: Blob, album: string): Promise<void>;
}

/** The size of photos: large enough to read a sign, and small enough for a slow network. */
export const PHOTO = { side: 1024, quality: 0.5 };

export const CAMERA = deviceService<Camera>(
  'camera',
  () => import('./camera.phone').then((m) => new m.PhoneCamera()),
  () => import('./camera.browser').then((m) => new m.BrowserCamera()),
);
