import { formatDate } from '@angular/common';
import { fixDate } from '../../core/times';

type Time = number | string | undefined;

/** Milliseconds or a date's text, as the services send them; nothing for what is no date. */
function millisecondsOf(time: Time): number | undefined {
  if (typeof time !== 'string') return time;
  return [fixDate(time), Date.parse(time)].find((value) => !Number.isNaN(value));
}

export function dayOf(time: Time, format: string): string {
  const value = millisecondsOf(time);
  return value === undefined ? '' : formatDate(value, format, 'en');
}

const YEAR = 365 * 24 * 3_600_000;

/** Counts the year that has begun; 0 without a birthday. */
export function ageOf(birthday: Time): number {
  const born = millisecondsOf(birthday);
  return born === undefined ? 0 : Math.ceil((Date.now() - born) / YEAR);
}

/** An identity number with its beginning and its end; the stars don't tell how long it is. */
export function maskedNumber(number = ''): string {
  return number && `${number.slice(0, 3)}${'*'.repeat(12)}${number.slice(-3)}`;
}

/** Of a child's number even less is shown. */
export function maskedChildNumber(number = ''): string {
  return number && `****${number.slice(-2)}`;
}
