/** The seconds of a length written as seconds, m:s or h:m:s; NaN without a number. */
export function durationToSec(duration: string | number | null | undefined): number {
  return `${duration ?? ''}`
    .split(':')
    .slice(0, 3)
    .reduce((sum, part) => sum * 60 + parseInt(part, 10), 0);
}
