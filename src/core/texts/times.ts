/** The wall-clock time that a user picked in UTC+8, written as if it were UTC: 09:30 is '…T09:30:00.000Z'. */
export type PickerTime = string;

export type TimeValue = number | string | Date;

export interface Period {
  startDate: Date;
  endDate: Date;
}

const DAY = 24 * 3600 * 1000;
const PICKER_OFFSET = 8 * 3600 * 1000;

export function Appendzero(value: number): string {
  return value < 10 ? `0${value}` : `${value}`;
}

/**
 * Reads a time in any form in which services send it: a number or its digits, a local date or one with its zone. `unit`
 * tells how many milliseconds a number counts. Gives NaN without a value, which the date pipe shows as nothing.
 */
export function millisecondsOf(time: TimeValue | null | undefined, unit = 1): number {
  if (time instanceof Date) return time.getTime();
  if (typeof time !== 'string') return (time ?? NaN) * unit;
  // "2026" is a year.
  if (/^-?\d{9,}$|^0$/.test(time)) return Number(time) * unit;
  // With dashes, a day alone would be read as UTC; without them, a text with a "T" can't be read.
  const [local, iso] = [time.replaceAll('-', '/'), time].map((text) => Date.parse(text)) as [number, number];
  return Number.isNaN(local) ? iso : local;
}

const dateOf = (time: TimeValue) => new Date(millisecondsOf(time));

/** Server seconds as milliseconds, read as `millisecondsOf` does. */
export function mToMs(seconds: number | string | null | undefined): number {
  return millisecondsOf(seconds, 1000);
}

interface Made {
  createTime?: TimeValue | null;
}

/** Orders records by when they were made; one whose time nobody knows counts as the oldest. */
export const oldestFirst = (one: Made, other: Made): number =>
  (millisecondsOf(one.createTime) || 0) - (millisecondsOf(other.createTime) || 0);
export const newestFirst = (one: Made, other: Made): number => oldestFirst(other, one);

/** A moment as a picker holds it. */
export function toPicker(time: TimeValue = Date.now()): PickerTime {
  return new Date(millisecondsOf(time) + PICKER_OFFSET).toISOString();
}

/** A picked time as server seconds. */
export function fixTime(time: PickerTime | TimeValue): number {
  return Math.floor((new Date(time).getTime() - PICKER_OFFSET) / 1000);
}

/** A picked time as the ISO text of its real instant. */
export function fixTimeArea(time: PickerTime | TimeValue): string {
  return new Date(new Date(time).getTime() - PICKER_OFFSET).toISOString();
}

/** Reads a date's text, and leaves anything else as it is. */
export function fixDate(date: string): number;
export function fixDate<T>(date: T): T;
export function fixDate(date: unknown): unknown {
  return typeof date === 'string' ? millisecondsOf(date) : date;
}

/** The address with a time stamp, so that no cache answers. */
export function getRefeshTime(address: string): string {
  return `${address}${address.includes('?') ? '&' : '?'}timestamp=${Date.now()}`;
}

/** How long ago something was; no text for a time that nobody knows. */
export function publishTimeFormat(time: TimeValue | null | undefined, now = Date.now()): string {
  const minutes = Math.floor((now - millisecondsOf(time)) / 60_000);
  if (Number.isNaN(minutes)) return '';
  if (minutes < 1) return '刚刚';
  if (minutes < 60) return `${minutes}分钟前`;
  if (minutes < 24 * 60) return `${Math.floor(minutes / 60)}小时前`;
  return `${Math.floor(minutes / (24 * 60))}天前`;
}

/** 65 seconds are 01'05"; a length that isn't known (NaN or endless, as players report it) gives no text. */
export function audioDurationTimeFormat(duration: number | string | null | undefined): string {
  const length = parseInt(`${duration}`, 10);
  if (!(length >= 0)) return '';
  const minutes = Math.floor(length / 60) % 60;
  return `${minutes > 0 ? `${Appendzero(minutes)}'` : ''}${Appendzero(length % 60)}"`;
}

/** 65 seconds are 00:01:05. */
export function clockTime(seconds: number): string {
  return [seconds / 3600, (seconds / 60) % 60, seconds % 60].map((part) => Appendzero(Math.floor(part))).join(':');
}

/** A doubled letter gives two digits, a single one none but its own; "fff" are the milliseconds. */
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

/** Noon still counts as 上午 here, but as afternoon in `isAm`. */
export function convertToDate1(time: TimeValue): string {
  return `${ionDateFormate(time, 'yyyy/M/d')} ${dateOf(time).getHours() > 12 ? '下午' : '上午'}`;
}

export function convertToDate(time: TimeValue): string {
  return ionDateFormate(time, 'yyyy-MM-dd');
}

/** The half-day of a roll-call: 1 morning, 2 afternoon. */
export function isAm(time: TimeValue): 1 | 2 {
  return dateOf(time).getHours() > 11 ? 2 : 1;
}

/** The local midnight that begins a day, or one some days later. */
export function midnight(time: TimeValue = Date.now(), days = 0): number {
  const date = dateOf(time);
  return new Date(date.getFullYear(), date.getMonth(), date.getDate() + days).getTime();
}

/** The midnight that begins a week, which is that of its Monday. */
export function monday(time: TimeValue = Date.now()): number {
  return midnight(time, -((dateOf(time).getDay() + 6) % 7));
}

/** The local midnight that begins a month, or one some months later. */
export function firstOfMonth(time: TimeValue = Date.now(), months = 0): number {
  const date = dateOf(time);
  return new Date(date.getFullYear(), date.getMonth() + months).getTime();
}

/** Monday and Sunday of the week n weeks from now, both at the present time of day. */
export function getWeekStartAndEnd(n = 0): Period {
  const reference = Date.now() + n * 7 * DAY;
  const monday = reference - ((new Date(reference).getDay() + 6) % 7) * DAY;
  return { startDate: new Date(monday), endDate: new Date(monday + 6 * DAY) };
}

/** First and last day of the month n months from now, both at midnight. */
export function getMonthStartAndEnd(n = 0): Period {
  const now = new Date();
  const month = now.getMonth() + n;
  return { startDate: new Date(now.getFullYear(), month, 1), endDate: new Date(now.getFullYear(), month + 1, 0) };
}
