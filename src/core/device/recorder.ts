import { deviceService } from './device';

export interface Recording {
  sound: Blob;
  /** The length of the recording without pauses. */
  seconds: number;
}

/** The microphone, one recording at a time. */
export interface Recorder {
  /** Fails without permission. Calls `interrupted` if something interrupts the recording, such as a phone call. */
  start(interrupted: () => void): Promise<void>;
  pause(): Promise<void>;
  /** Fails if the microphone isn't available any more. */
  resume(): Promise<void>;
  stop(): Promise<Recording>;
  /** Discards the recording, if there is one. */
  cancel(): Promise<void>;
}

export const RECORDER = deviceService<Recorder>(
  'recorder',
  () => import('./recorder.phone').then((m) => new m.PhoneRecorder()),
  () => import('./recorder.browser').then((m) => new m.BrowserRecorder()),
);
