import { deviceService } from './device';

export interface Clip {
  file: File;
  seconds?: number;
}

/** The phone's camera and album. If the user cancels, the result is undefined or an empty list. */
export interface Camera {
  photo(): Promise<File | undefined>;
  clip(): Promise<Clip | undefined>;
  /** Lets the user choose pictures, and with `withClips` also clips. Doesn't compress them. */
  choose(limit: number, withClips: boolean): Promise<File[]>;
  /** Saves a picture to an album, which is created if necessary. */
  save(picture: Blob, album: string): Promise<void>;
}

/** Small enough for slow networks, but a photographed sign remains readable. `side` is the longer side in pixels. */
export const PHOTO = { side: 1024, quality: 0.5 };

export const CAMERA = deviceService<Camera>(
  'camera',
  () => import('./camera.phone').then((m) => new m.PhoneCamera()),
  () => import('./camera.browser').then((m) => new m.BrowserCamera()),
);
