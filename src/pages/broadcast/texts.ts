import { clockTime } from '../../core/texts/times';

/** A name without the number that an upload has added after a "_". */
export function shortName(name = ''): string {
  const end = name.lastIndexOf('_');
  return end > 0 ? name.slice(0, end) : name;
}

/** Seconds as mm:ss, from an hour on as hh:mm:ss; no text for what is no length. */
export function lengthText(length: number | string | undefined): string {
  const seconds = parseInt(`${length}`, 10);
  if (!(seconds >= 0)) return '';
  const time = clockTime(seconds);
  return seconds < 3600 ? time.slice(3) : time;
}
