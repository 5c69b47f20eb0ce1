import { DestroyRef, Injectable, inject, signal } from '@angular/core';
import { RECORDER, type Recording } from '../../core/device/recorder';
import { Stopwatch } from '../../core/device/stopwatch';
import { PermissionService } from '../../core/dialogs/permission.service';
import { UtilService } from '../../core/dialogs/util.service';
import type { Reply } from '../../core/requests/api.service';

/** Many press the button before they have ended it, in milliseconds. */
const LAST_WORD = 500;

/** For a shorter recording a phone's recorder may have nothing to deliver. In seconds. */
export const SHORTEST = 2;
export const TOO_SHORT = '说话时间太短';

/**
 * The one recording of a component, which provides it for itself: `providers: [Microphone]`. What isn't finished when
 * the component goes is thrown away.
 */
@Injectable()
export class Microphone {
  /** The phone has one recorder: the next recording waits until the last one is complete. */
  private static last: Promise<unknown> = Promise.resolve();

  /** "paused" also when a call interrupts the recording, or the user leaves the app or locks the phone. */
  readonly state = signal<'idle' | 'starting' | 'recording' | 'paused' | 'finished'>('idle');
  /** Whole ones; they stand until the recording is thrown away. */
  readonly seconds = signal(0);

  private readonly recorder = inject(RECORDER);
  private readonly permission = inject(PermissionService);
  private readonly util = inject(UtilService);
  private watch = new Stopwatch();
  private ticks?: ReturnType<typeof setInterval>;
  private finished?: Promise<Reply<Recording>>;
  private screenLock?: Promise<WakeLockSentinel | void>;

  constructor() {
    const look = () => {
      if (document.hidden) this.interrupted();
    };
    document.addEventListener('visibilitychange', look);
    inject(DestroyRef).onDestroy(() => {
      document.removeEventListener('visibilitychange', look);
      void this.discard();
    });
  }

  /** False when nothing is recorded: refused, thrown away meanwhile, or there is no microphone, and the user knows. */
  async start(reason: string): Promise<boolean> {
    if (this.state() !== 'idle') return false;
    this.state.set('starting');
    const granted = await this.permission.requestRecord(reason);
    const recorder = await this.recorder();
    await Microphone.last;
    try {
      if (granted && this.state() === 'starting') await recorder.start(() => this.interrupted());
    } catch (error) {
      this.tellMissing(error);
      this.state.set('idle');
    }
    if (this.state() !== 'starting') {
      await recorder.cancel();
      return false;
    }
    if (granted) this.run();
    else this.state.set('idle');
    // The user may have left the app while the microphone was starting.
    if (document.hidden) this.interrupted();
    return granted;
  }

  async pause(): Promise<void> {
    if (this.state() !== 'recording') return;
    this.halt('paused');
    await (await this.recorder()).pause();
  }

  /** False when it can't go on; the user knows. */
  async resume(): Promise<boolean> {
    if (this.state() !== 'paused') return false;
    this.run();
    try {
      await (await this.recorder()).resume();
      return true;
    } catch (error) {
      this.tellMissing(error);
      if (this.state() === 'recording') this.halt('paused');
      return false;
    }
  }

  /** Answers the same recording each time. `failure` tells the user that the recorder failed to deliver it. */
  finish(failure: string): Promise<Reply<Recording>> {
    this.finished ??= this.end(this.state() === 'recording' ? LAST_WORD : 0, failure);
    Microphone.last = this.finished;
    this.halt('finished');
    return this.finished;
  }

  async discard(): Promise<void> {
    const unfinished = this.state() === 'recording' || this.state() === 'paused';
    this.halt('idle');
    this.finished = undefined;
    this.watch = new Stopwatch();
    this.seconds.set(0);
    if (unfinished) await (await this.recorder()).cancel();
  }

  private tellMissing(error: unknown): void {
    console.debug('recorder:', error);
    this.util.presentToast('无法使用麦克风');
  }

  private interrupted(): void {
    if (this.state() !== 'recording') return;
    this.pause().catch((error) => console.debug('recorder:', error));
    this.util.presentToast('录音已中断');
  }

  private async end(delay: number, failure: string): Promise<Reply<Recording>> {
    const { seconds } = this.watch;
    await new Promise((resolve) => setTimeout(resolve, delay));
    try {
      return { ok: true, data: await (await this.recorder()).stop() };
    } catch (error) {
      console.debug('recorder:', error);
      return { ok: false, refused: false, status: 0, message: seconds < SHORTEST ? TOO_SHORT : failure };
    }
  }

  private run(): void {
    this.watch.start();
    // A phone that locks itself would interrupt the recording.
    this.screenLock = navigator.wakeLock?.request('screen').catch((error) => console.debug('wake lock:', error));
    this.ticks = setInterval(() => this.seconds.set(Math.floor(this.watch.seconds)), 200);
    this.state.set('recording');
  }

  private halt(state: 'paused' | 'finished' | 'idle'): void {
    clearInterval(this.ticks);
    void this.screenLock?.then((lock) => lock?.release());
    this.screenLock = undefined;
    this.watch.pause();
    this.state.set(state);
  }
}
