import { clockTime } from '../../core/texts/times';

/** Parses seconds, "m:s" or "h:m:s" into seconds. Returns NaN if there is no number. */
export function durationToSec(duration: string | number | null | undefined): number {
  return `${duration ?? ''}`
    .split(':')
    .slice(0, 3)
    .reduce((sum, part) => sum * 60 + parseInt(part, 10), 0);
}

/** Formats 7 seconds as "07", 65 as "01:05" and 3605 as "01:00:05". */
export function clockText(seconds: number): string {
  return clockTime(seconds).replace(/^(00:)+/, '');
}
