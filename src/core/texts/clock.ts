import { Injectable, computed, signal } from '@angular/core';
import { isAm, midnight, publishTimeFormat, type TimeValue } from './times';

/** The current time as signals, updated every minute. */
@Injectable({ providedIn: 'root' })
export class Clock {
  private readonly now = signal(Date.now());

  readonly today = computed(() => midnight(this.now()));
  /** The current half-day of roll-calls: 1 for the morning, 2 for the afternoon. */
  readonly halfDay = computed(() => isAm(this.now()));

  constructor() {
    const update = () => this.now.set(Date.now());
    // Ticks at the start of each minute, so that pages switch to the afternoon exactly at noon.
    const tick = () => {
      update();
      setTimeout(tick, 60_000 - (Date.now() % 60_000));
    };
    tick();
    // Timers stop while the phone sleeps.
    document.addEventListener('visibilitychange', update);
  }

  /** Returns how long ago `time` was, in words. */
  readonly age = (time: TimeValue | null | undefined): string => publishTimeFormat(time, this.now());
}
