import { clockTime } from '../../core/texts/times';

/** The seconds of a length written as seconds, m:s or h:m:s; NaN without a number. */
export function durationToSec(duration: string | number | null | undefined): number {
  return `${duration ?? ''}`
    .split(':')
    .slice(0, 3)
    .reduce((sum, part) => sum * 60 + parseInt(part, 10), 0);
}

/** 7 s are "07", 65 s "01:05" and 3605 s "01:00:05". */
export function clockText(seconds: number): string {
  return clockTime(seconds).replace(/^(00:)+/, '');
}
