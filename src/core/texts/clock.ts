import { Injectable, computed, signal } from '@angular/core';
import { isAm, midnight, publishTimeFormat, type TimeValue } from './times';

/** Lets what a page says of the time go on with it, minute by minute. */
@Injectable({ providedIn: 'root' })
export class Clock {
  private readonly now = signal(Date.now());

  /** The midnight with which the present day began. */
  readonly today = computed(() => midnight(this.now()));
  /** The half-day of a roll-call. */
  readonly halfDay = computed(() => isAm(this.now()));

  constructor() {
    const look = () => this.now.set(Date.now());
    // With the minute, not at some moment of it: what is opened at noon is about the afternoon.
    const tick = () => {
      look();
      setTimeout(tick, 60_000 - (Date.now() % 60_000));
    };
    tick();
    // A phone's timers sleep with it.
    document.addEventListener('visibilitychange', look);
  }

  /** How long ago something was. */
  readonly age = (time: TimeValue | null | undefined): string => publishTimeFormat(time, this.now());
}
