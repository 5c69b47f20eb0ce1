import { deviceService } from './device';

export interface Clip {
  file: File;
  /** Where somebody has measured it. */
  seconds?: number;
}

/** The phone's camera and its album. Whatever is taken or chosen comes as a file; leaving without one is no failure. */
export interface Camera {
  photo(): Promise<File | undefined>;
  clip(): Promise<Clip | undefined>;
  /** Pictures, and clips too if asked for, as they lie in the album. */
  choose(limit: number, withClips: boolean): Promise<File[]>;
  /** Puts a picture into an album of that name, which is made at its first one. */
  save(picture: Blob, album: string): Promise<void>;
}

/** A taken photo: large enough to read a sign on it, small enough for a school's slow network. */
export const PHOTO = { side: 1024, quality: 0.5 };

export const CAMERA = deviceService<Camera>(
  'camera',
  () => import('./camera.phone').then((m) => new m.PhoneCamera()),
  () => import('./camera.browser').then((m) => new m.BrowserCamera()),
);
