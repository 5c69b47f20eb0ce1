import { deviceService } from './device';

export interface Recording {
  sound: Blob;
  /** Without its pauses. */
  seconds: number;
}

/** The microphone, one recording at a time. */
export interface Recorder {
  /**
   * Fails when there is no microphone to be had. A call or the like pauses the recording without being asked:
   * `interrupted` tells.
   */
  start(interrupted: () => void): Promise<void>;
  pause(): Promise<void>;
  /** Fails when the microphone can't be had again. */
  resume(): Promise<void>;
  stop(): Promise<Recording>;
  /** Ends a recording that nobody wants; nothing happens when none runs. */
  cancel(): Promise<void>;
}

export const RECORDER = deviceService<Recorder>(
  'recorder',
  () => import('./recorder.phone').then((m) => new m.PhoneRecorder()),
  () => import('./recorder.browser').then((m) => new m.BrowserRecorder()),
);
