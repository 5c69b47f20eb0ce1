import { DestroyRef, Injectable, inject, signal } from '@angular/core';
import { RECORDER, type Recording } from '../../core/device/recorder';
import { Stopwatch } from '../../core/device/stopwatch';
import { PermissionService } from '../../core/dialogs/permission.service';
import { UtilService } from '../../core/dialogs/util.service';
import type { Reply } from '../../core/requests/api.service';

/** Recording continues this long after `finish`, for the user's last word. */
const EXTRA_MS = 500;

/** Some phones return nothing for shorter recordings. */
export const MIN_SECONDS = 2;
export const TOO_SHORT = '说话时间太短';

/**
 * Records sound. Each component that records needs `providers: [Microphone]`. Destroying the component discards an
 * unfinished recording.
 */
@Injectable()
export class Microphone {
  /** The phone has only one recorder, so each recording waits for the previous one. */
  private static last: Promise<unknown> = Promise.resolve();

  /** Interruptions, such as a phone call or leaving the app, also set "paused". */
  readonly state = signal<'idle' | 'starting' | 'recording' | 'paused' | 'finished'>('idle');
  /** Whole seconds recorded so far. `discard` resets them. */
  readonly seconds = signal(0);

  private readonly recorder = inject(RECORDER);
  private readonly permission = inject(PermissionService);
  private readonly util = inject(UtilService);
  private stopwatch = new Stopwatch();
  private ticks?: ReturnType<typeof setInterval>;
  private finished?: Promise<Reply<Recording>>;
  private screenLock?: Promise<WakeLockSentinel | void>;

  constructor() {
    const pauseWhenHidden = () => {
      if (document.hidden) this.interrupt();
    };
    document.addEventListener('visibilitychange', pauseWhenHidden);
    inject(DestroyRef).onDestroy(() => {
      document.removeEventListener('visibilitychange', pauseWhenHidden);
      void this.discard();
    });
  }

  /** Returns whether the recording has started. `reason` tells the user why the app needs the microphone. */
  async start(reason: string): Promise<boolean> {
    if (this.state() !== 'idle') return false;
    this.state.set('starting');
    const granted = await this.permission.requestRecord(reason);
    await Microphone.last;
    try {
      if (granted && this.state() === 'starting') await (await this.recorder()).start(() => this.interrupt());
    } catch (error) {
      this.showFailure(error);
      this.state.set('idle');
    }
    if (this.state() !== 'starting') {
      await this.recorder().then(
        (recorder) => recorder.cancel(),
        (error) => console.debug('recorder:', error),
      );
      return false;
    }
    if (granted) this.run();
    else this.state.set('idle');
    // The user may have left the app while the microphone was starting.
    if (document.hidden) this.interrupt();
    return granted;
  }

  async pause(): Promise<void> {
    if (this.state() !== 'recording') return;
    this.halt('paused');
    await (await this.recorder()).pause();
  }

  /** Returns false and shows a message if the microphone fails. */
  async resume(): Promise<boolean> {
    if (this.state() !== 'paused') return false;
    this.run();
    try {
      await (await this.recorder()).resume();
      return true;
    } catch (error) {
      this.showFailure(error);
      if (this.state() === 'recording') this.halt('paused');
      return false;
    }
  }

  /**
   * Ends the recording and returns it. Further calls return the same recording. `failure` is the message if the
   * recorder fails, unless the recording is too short.
   */
  finish(failure: string): Promise<Reply<Recording>> {
    this.finished ??= this.stopAfter(this.state() === 'recording' ? EXTRA_MS : 0, failure);
    Microphone.last = this.finished;
    this.halt('finished');
    return this.finished;
  }

  async discard(): Promise<void> {
    const unfinished = this.state() === 'recording' || this.state() === 'paused';
    this.halt('idle');
    this.finished = undefined;
    this.stopwatch = new Stopwatch();
    this.seconds.set(0);
    if (unfinished) await (await this.recorder()).cancel();
  }

  private showFailure(error: unknown): void {
    console.debug('recorder:', error);
    this.util.presentToast('无法使用麦克风');
  }

  private interrupt(): void {
    if (this.state() !== 'recording') return;
    this.pause().catch((error) => console.debug('recorder:', error));
    this.util.presentToast('录音已中断');
  }

  private async stopAfter(delay: number, failure: string): Promise<Reply<Recording>> {
    const { seconds } = this.stopwatch;
    await new Promise((resolve) => setTimeout(resolve, delay));
    try {
      return { ok: true, data: await (await this.recorder()).stop() };
    } catch (error) {
      console.debug('recorder:', error);
      return { ok: false, refused: false, status: 0, message: seconds < MIN_SECONDS ? TOO_SHORT : failure };
    }
  }

  private run(): void {
    this.stopwatch.start();
    // Locking the phone would interrupt the recording.
    this.screenLock = navigator.wakeLock?.request('screen').catch((error) => console.debug('wake lock:', error));
    this.ticks = setInterval(() => this.seconds.set(Math.floor(this.stopwatch.seconds)), 200);
    this.state.set('recording');
  }

  private halt(state: 'paused' | 'finished' | 'idle'): void {
    clearInterval(this.ticks);
    void this.screenLock?.then((lock) => lock?.release());
    this.screenLock = undefined;
    this.stopwatch.pause();
    this.state.set(state);
  }
}
