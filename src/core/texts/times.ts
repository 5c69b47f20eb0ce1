import { withQuery } from './texts';

/** A time in China, written as if it were UTC: 09:30 is '…T09:30:00.000Z'. */
export type PickerTime = string;

export type TimeValue = number | string | Date;

export interface Period {
  startDate: Date;
  endDate: Date;
}

const DAY_MS = 24 * 3600 * 1000;
const PICKER_OFFSET_MS = 8 * 3600 * 1000;

export function Appendzero(value: number): string {
  return value < 10 ? `0${value}` : `${value}`;
}

/**
 * Converts a time from a service to epoch milliseconds. `unit` is 1000 if numbers are seconds. An invalid time gives
 * NaN, which the date pipe shows as an empty text.
 */
export function millisecondsOf(time: TimeValue | null | undefined, unit = 1): number {
  if (time instanceof Date) return time.getTime();
  if (typeof time !== 'string') return (time ?? NaN) * unit;
  // "2026" is a year, not milliseconds.
  if (/^-?\d{9,}$|^0$/.test(time)) return Number(time) * unit;
  // Prefers "/", because "2024-03-05" would be UTC instead of local time. Texts with a "T" are only valid with "-".
  const [local, iso] = [time.replaceAll('-', '/'), time].map((text) => Date.parse(text)) as [number, number];
  return Number.isNaN(local) ? iso : local;
}

const dateOf = (time: TimeValue) => new Date(millisecondsOf(time));

/** Like `millisecondsOf`, but numbers are seconds. */
export function mToMs(seconds: number | string | null | undefined): number {
  return millisecondsOf(seconds, 1000);
}

interface Created {
  createTime?: TimeValue | null;
}

/** Compares records by `createTime`. Records without a valid time count as the oldest. */
export const oldestFirst = (one: Created, other: Created): number =>
  (millisecondsOf(one.createTime) || 0) - (millisecondsOf(other.createTime) || 0);
export const newestFirst = (one: Created, other: Created): number => oldestFirst(other, one);

export function toPicker(time: TimeValue = Date.now()): PickerTime {
  return new Date(millisecondsOf(time) + PICKER_OFFSET_MS).toISOString();
}

/** Converts the value of a picker to epoch seconds. */
export function fixTime(time: PickerTime | TimeValue): number {
  return Math.floor((new Date(time).getTime() - PICKER_OFFSET_MS) / 1000);
}

/** Converts the value of a picker to UTC, as ISO text. */
export function fixTimeArea(time: PickerTime | TimeValue): string {
  return new Date(new Date(time).getTime() - PICKER_OFFSET_MS).toISOString();
}

/** Converts text to epoch milliseconds. Returns other types unchanged. */
export function fixDate(date: string): number;
export function fixDate<T>(date: T): T;
export function fixDate(date: unknown): unknown {
  return typeof date === 'string' ? millisecondsOf(date) : date;
}

/** Adds a time stamp to an address, so that caches don't answer the request. */
export function getRefeshTime(address: string): string {
  return withQuery(address, `timestamp=${Date.now()}`);
}

/** Returns how long ago `time` was, in words. Returns "" if there is no valid time. */
export function publishTimeFormat(time: TimeValue | null | undefined, now = Date.now()): string {
  const minutes = Math.floor((now - millisecondsOf(time)) / 60_000);
  if (Number.isNaN(minutes)) return '';
  if (minutes < 1) return '刚刚';
  if (minutes < 60) return `${minutes}分钟前`;
  if (minutes < 24 * 60) return `${Math.floor(minutes / 60)}小时前`;
  return `${Math.floor(minutes / (24 * 60))}天前`;
}

/** Formats 65 seconds as 01'05". Omits whole hours. Returns "" while the duration is unknown. */
export function audioDurationTimeFormat(duration: number | string | null | undefined): string {
  const length = parseInt(`${duration}`, 10);
  if (!(length >= 0)) return '';
  const minutes = Math.floor(length / 60) % 60;
  return `${minutes > 0 ? `${Appendzero(minutes)}'` : ''}${Appendzero(length % 60)}"`;
}

/** Formats 65 seconds as 00:01:05. */
export function clockTime(seconds: number): string {
  return [seconds / 3600, (seconds / 60) % 60, seconds % 60].map((part) => Appendzero(Math.floor(part))).join(':');
}

/** Formats a date. For March, "MM" is 03, and "M" is 3. "fff" is milliseconds. */
export function ionDateFormate(date: TimeValue = new Date(), format = 'yyyy-MM-ddTHH:mm:ss+08:00'): string {
  const at = dateOf(date);
  const year = `${at.getFullYear()}`;
  const hours = at.getHours();
  const fields: [RegExp, number][] = [
    [/MM?/g, at.getMonth() + 1],
    [/dd?/gi, at.getDate()],
    [/HH?/g, hours],
    [/hh?/g, hours > 12 ? hours - 12 : hours],
    [/mm?/g, at.getMinutes()],
    [/ss?/gi, at.getSeconds()],
    [/fff/gi, at.getMilliseconds()],
  ];
  return fields.reduce(
    (text, [token, value]) => text.replace(token, (found) => (found.length === 2 ? Appendzero(value) : `${value}`)),
    format.replace(/y{3,4}/gi, year).replace(/yy?/gi, year.slice(2)),
  );
}

/** Formats a date with 上午 or 下午. The afternoon begins at 13:00, but in `isAm` at 12:00. */
export function convertToDate1(time: TimeValue): string {
  return `${ionDateFormate(time, 'yyyy/M/d')} ${dateOf(time).getHours() > 12 ? '下午' : '上午'}`;
}

export function convertToDate(time: TimeValue): string {
  return ionDateFormate(time, 'yyyy-MM-dd');
}

/** For roll-calls: 1 in the morning, 2 in the afternoon. */
export function isAm(time: TimeValue): 1 | 2 {
  return dateOf(time).getHours() > 11 ? 2 : 1;
}

/** Returns the local midnight at the start of a day, moved by `days`. */
export function midnight(time: TimeValue = Date.now(), days = 0): number {
  const date = dateOf(time);
  return new Date(date.getFullYear(), date.getMonth(), date.getDate() + days).getTime();
}

/** Returns the start of the week: midnight on Monday. */
export function monday(time: TimeValue = Date.now()): number {
  return midnight(time, -((dateOf(time).getDay() + 6) % 7));
}

/** Returns midnight at the start of a month, moved by `months`. */
export function firstOfMonth(time: TimeValue = Date.now(), months = 0): number {
  const date = dateOf(time);
  return new Date(date.getFullYear(), date.getMonth() + months).getTime();
}

/** Returns the Monday and Sunday `n` weeks from now, at the present time of day. */
export function getWeekStartAndEnd(n = 0): Period {
  const reference = Date.now() + n * 7 * DAY_MS;
  const monday = reference - ((new Date(reference).getDay() + 6) % 7) * DAY_MS;
  return { startDate: new Date(monday), endDate: new Date(monday + 6 * DAY_MS) };
}

/** Returns the first and last day of a month, `n` months from now, at midnight. */
export function getMonthStartAndEnd(n = 0): Period {
  const now = new Date();
  const month = now.getMonth() + n;
  return { startDate: new Date(now.getFullYear(), month, 1), endDate: new Date(now.getFullYear(), month + 1, 0) };
}
