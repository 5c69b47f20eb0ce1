import { DestroyRef, Injectable, inject, signal } from '@angular/core';
import { RECORDER, type Recording } from '../../core/device/recorder';
import { Stopwatch } from '../../core/device/stopwatch';
import { PermissionService } from '../../core/dialogs/permission.service';
import { UtilService } from '../../core/dialogs/util.service';

/** Many press the button before they have ended it, in milliseconds. */
const LAST_WORD = 500;

/**
 * The one recording of a component, which provides it for itself: `providers: [Microphone]`. What isn't finished when
 * the component goes is thrown away.
 */
@Injectable()
export class Microphone {
  /** The phone has one recorder: the next recording waits until the last one is complete. */
  private static last: Promise<unknown> = Promise.resolve();

  /** "paused" also when a call or the like interrupts the recording. */
  readonly state = signal<'idle' | 'starting' | 'recording' | 'paused' | 'finished'>('idle');
  /** Whole ones; they stand until the recording is thrown away. */
  readonly seconds = signal(0);

  private readonly recorder = inject(RECORDER);
  private readonly permission = inject(PermissionService);
  private readonly util = inject(UtilService);
  private watch = new Stopwatch();
  private ticks?: ReturnType<typeof setInterval>;
  private finished?: Promise<Recording | undefined>;

  constructor() {
    inject(DestroyRef).onDestroy(() => void this.discard());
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

  /** What was recorded, as often as it is asked for; a phone has nothing to give after a moment's recording. */
  finish(): Promise<Recording | undefined> {
    this.finished ??= this.end(this.state() === 'recording' ? LAST_WORD : 0).catch(() => undefined);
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
    this.halt('paused');
    this.util.presentToast('录音已中断');
  }

  private async end(delay: number): Promise<Recording> {
    await new Promise((resolve) => setTimeout(resolve, delay));
    return (await this.recorder()).stop();
  }

  private run(): void {
    this.watch.start();
    this.ticks = setInterval(() => this.seconds.set(Math.floor(this.watch.seconds)), 200);
    this.state.set('recording');
  }

  private halt(state: 'paused' | 'finished' | 'idle'): void {
    clearInterval(this.ticks);
    this.watch.pause();
    this.state.set(state);
  }
}
