import type { Time } from '../../core/texts/days';
import { millisecondsOf } from '../../core/texts/times';

const YEAR_MS = 365 * 24 * 3_600_000;

/** Counts years of 365 days, rounded up. Returns 0 without a valid birthday. */
export function ageOf(birthday: Time): number {
  return Math.ceil((Date.now() - millisecondsOf(birthday)) / YEAR_MS) || 0;
}

/** Shows only the first and last three characters, and hides the length. */
export function maskedNumber(number: string | number = ''): string {
  const text = `${number}`;
  return text && `${text.slice(0, 3)}${'*'.repeat(12)}${text.slice(-3)}`;
}

export function maskedChildNumber(number: string | number = ''): string {
  const text = `${number}`;
  return text && `****${text.slice(-2)}`;
}
