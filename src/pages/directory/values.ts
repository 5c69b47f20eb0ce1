import { millisecondsOf, type Time } from '../../core/texts/days';

const YEAR = 365 * 24 * 3_600_000;

/** Counts the year that has begun; 0 without a birthday. */
export function ageOf(birthday: Time): number {
  const born = millisecondsOf(birthday);
  return born === undefined ? 0 : Math.ceil((Date.now() - born) / YEAR);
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
