import type { Time } from '../../core/texts/days';
import { millisecondsOf } from '../../core/texts/times';

const YEAR = 365 * 24 * 3_600_000;

/** Counts the year that has begun; 0 without a birthday. */
export function ageOf(birthday: Time): number {
  return Math.ceil((Date.now() - millisecondsOf(birthday)) / YEAR) || 0;
}

/** An identity number with its beginning and its end; the stars don't tell how long it is. */
export function maskedNumber(number: string | number = ''): string {
  const text = `${number}`;
  return text && `${text.slice(0, 3)}${'*'.repeat(12)}${text.slice(-3)}`;
}

/** Of a child's number even less is shown. */
export function maskedChildNumber(number: string | number = ''): string {
  const text = `${number}`;
  return text && `****${text.slice(-2)}`;
}
