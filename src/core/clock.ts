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
    setInterval(look, 60_000);
    // A phone's timers sleep with it.
    document.addEventListener('visibilitychange', look);
  }

  /** How long ago something was. */
  readonly age = (time: TimeValue | null | undefined): string => publishTimeFormat(time, this.now());
}
