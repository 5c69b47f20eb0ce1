import { formatDate } from '@angular/common';
import { mToMs, millisecondsOf } from './times';

export type Time = number | string | undefined;

/** A time in milliseconds, or its text, as the services send them; nothing for what is no date. */
export function dayOf(time: Time, format: string): string {
  const value = millisecondsOf(time);
  return Number.isNaN(value) ? '' : formatDate(value, format, 'en');
}

/** A time in epoch seconds, to the minute; nothing for none. */
export const minuteOf = (seconds?: number, format = 'yyyy/MM/dd HH:mm'): string =>
  dayOf(mToMs(seconds) || undefined, format);
