import { formatDate } from '@angular/common';
import { mToMs, millisecondsOf } from './times';

export type Time = number | string | undefined;

/** Formats a time that a service has sent as milliseconds or as text. Returns "" if it isn't a date. */
export function formatTime(time: Time, format: string): string {
  const value = millisecondsOf(time);
  return Number.isNaN(value) ? '' : formatDate(value, format, 'en');
}

/** Formats epoch seconds, by default down to the minute. Returns "" if `seconds` is 0 or missing. */
export const minuteOf = (seconds?: number, format = 'yyyy/MM/dd HH:mm'): string =>
  formatTime(mToMs(seconds) || undefined, format);
