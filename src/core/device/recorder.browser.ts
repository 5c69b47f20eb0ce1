/*
 * Records through a `MediaRecorder` while a stopwatch measures the length without pauses. `start`
 * first discards a recording that is still running, and both `stop` and `cancel` go through
 * `stopRecorder`, which releases the microphone. The stopwatch also runs without a microphone,
 * because `stop` needs the length for the tone.
 */
import type { Recorder, Recording } from './recorder';
import { Stopwatch } from './stopwatch';

/**
 * Records with the browser's microphone. Without a microphone, `stop` returns a soft tone that is as long as the
 * recording would have been.
 */
export class BrowserRecorder implements Recorder {
  private recorder?: MediaRecorder;
  private sound?: Promise<Blob>;
  private stopwatch = new Stopwatch();

  async start(interrupted: () => void): Promise<void> {
    await this.cancel();
    // Browsers leave out `mediaDevices` on insecure pages. The result is then undefined, as with a
    // missing microphone.
    const microphone = await navigator.mediaDevices?.getUserMedia({ audio: true }).catch((error: DOMException) => {
      // Ignores only a missing microphone, not a refused permission.
      if (error.name !== 'NotFoundError') throw error;
    });
    if (microphone) {
      const recorder = new MediaRecorder(microphone);
      // Started without a time slice, the recorder delivers its data in one piece when it stops,
      // so the first event completes the promise.
      this.sound = new Promise((resolve) => (recorder.ondataavailable = ({ data }) => resolve(data)));
      // Called if the microphone is unplugged.
      recorder.onstop = interrupted;
      recorder.start();
      this.recorder = recorder;
    }
    this.stopwatch = new Stopwatch();
    this.stopwatch.start();
  }

  async pause(): Promise<void> {
    this.stopwatch.pause();
    this.recorder?.pause();
  }

  async resume(): Promise<void> {
    this.stopwatch.start();
    this.recorder?.resume();
  }

  async stop(): Promise<Recording> {
    const { seconds } = this.stopwatch;
    return { sound: (await this.stopRecorder()) ?? tone(seconds), seconds };
  }

  async cancel(): Promise<void> {
    await this.stopRecorder();
  }

  private async stopRecorder(): Promise<Blob | undefined> {
    const { recorder } = this;
    if (!recorder) return undefined;
    this.recorder = undefined;
    // Removed before the recorder stops, so that a deliberate stop isn't reported as an
    // interruption.
    recorder.onstop = null;
    if (recorder.state !== 'inactive') recorder.stop();
    recorder.stream.getTracks().forEach((track) => track.stop());
    return this.sound;
  }
}

/** Creates a WAV file with a tone of 440 Hz. */
function tone(seconds: number): Blob {
  const rate = 8000;
  // The samples are unsigned bytes around the middle value 128, here from 104 to 152. Two seconds
  // take 16000 of them.
  const sound = Uint8Array.from(
    { length: seconds * rate },
    (_, i) => 128 + 24 * Math.sin((i * 440 * 2 * Math.PI) / rate),
  );
  const text = (value: string) => [...value].map((letter) => letter.charCodeAt(0));
  // Writes the lowest byte first, as WAV requires: 8000 becomes 64, 31, 0, 0.
  const number = (value: number) => [0, 8, 16, 24].map((shift) => (value >> shift) & 255);
  const format = [...number(16), 1, 0, 1, 0, ...number(rate), ...number(rate), 1, 0, 8, 0];
  // The head has 44 bytes. The size after "RIFF" doesn't count the first 8 of them, which leaves
  // 36 plus the samples.
  const head = [...text('RIFF'), ...number(36 + sound.length), ...text('WAVEfmt '), ...format, ...text('data')];
  return new Blob([Uint8Array.from([...head, ...number(sound.length)]), sound], { type: 'audio/wav' });
}
