import { deviceService } from './device';

export interface Recording {
  sound: Blob;
  /** Without its pauses. */
  seconds: number;
}

/** The microphone, one recording at a time. */
export interface Recorder {
  /** Fails when there is no microphone to be had. */
  start(): Promise<void>;
  pause(): Promise<void>;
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
