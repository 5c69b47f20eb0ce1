import { Injectable, signal } from '@angular/core';
import { publishTimeFormat, type TimeValue } from './times';

/** Lets what a page says of the time go on with it, minute by minute. */
@Injectable({ providedIn: 'root' })
export class Clock {
  private readonly now = signal(Date.now());

  constructor() {
    setInterval(() => this.now.set(Date.now()), 60_000);
  }

  /** How long ago something was. */
  readonly age = (time: TimeValue | null | undefined): string => publishTimeFormat(time, this.now());
}
