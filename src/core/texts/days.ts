import { formatDate } from '@angular/common';
import { fixDate, mToMs } from './times';

export type Time = number | string | undefined;

/** Milliseconds or a date's text, as the services send them; nothing for what is no date. */
export function millisecondsOf(time: Time): number | undefined {
  if (typeof time !== 'string') return time;
  return [fixDate(time), Date.parse(time)].find((value) => !Number.isNaN(value));
}

export function dayOf(time: Time, format: string): string {
  const value = millisecondsOf(time);
  return value === undefined ? '' : formatDate(value, format, 'en');
}

/** A time in epoch seconds, to the minute; nothing for none. */
export const minuteOf = (seconds?: number, format = 'yyyy/MM/dd HH:mm'): string =>
  seconds ? formatDate(mToMs(seconds), format, 'en') : '';
