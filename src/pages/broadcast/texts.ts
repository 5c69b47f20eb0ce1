import { clockTime } from '../../core/texts/times';

/** Removes the last "_" and the text after it, such as the number in "校歌_1693526402". */
export function shortName(name = ''): string {
  const end = name.lastIndexOf('_');
  return end > 0 ? name.slice(0, end) : name;
}

/** Formats seconds as "mm:ss", or as "hh:mm:ss" from one hour. Returns an empty text for an invalid length. */
export function lengthText(length: number | string | undefined): string {
  const seconds = parseInt(`${length}`, 10);
  if (!(seconds >= 0)) return '';
  const time = clockTime(seconds);
  return seconds < 3600 ? time.slice(3) : time;
}
