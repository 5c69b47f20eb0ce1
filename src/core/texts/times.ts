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

/** Server seconds as milliseconds; NaN without a value, which the date pipe shows as nothing. */
export function mToMs(seconds: number | string | null | undefined): number {
  return parseInt(`${seconds}000`, 10);
}

/** A moment as a picker holds it. */
export function toPicker(time: TimeValue = Date.now()): PickerTime {
  return new Date(new Date(time).getTime() + PICKER_OFFSET).toISOString();
}

/** A picked time as server seconds. */
export function fixTime(time: PickerTime | TimeValue): number {
  return Math.floor((new Date(time).getTime() - PICKER_OFFSET) / 1000);
}

/** A picked time as the ISO text of its real instant. */
export function fixTimeArea(time: PickerTime | TimeValue): string {
  return new Date(new Date(time).getTime() - PICKER_OFFSET).toISOString();
}

/** Reads a server's date text as local time: with dashes, a date alone would be read as UTC. */
export function fixDate(date: string): number;
export function fixDate<T>(date: T): T;
export function fixDate(date: unknown): unknown {
  return typeof date === 'string' ? new Date(date.replaceAll('-', '/')).getTime() : date;
}

/** The address with a time stamp, so that no cache answers. */
export function getRefeshTime(address: string): string {
  return `${address}${address.includes('?') ? '&' : '?'}timestamp=${Date.now()}`;
}

/** How long ago something was; no text for a time that nobody knows. */
export function publishTimeFormat(time: TimeValue | null | undefined, now = Date.now()): string {
  if (time == null) return '';
  const minutes = Math.floor((now - new Date(time).getTime()) / 60_000);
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
  const at = new Date(date);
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
  return `${ionDateFormate(time, 'yyyy/M/d')} ${new Date(time).getHours() > 12 ? '下午' : '上午'}`;
}

export function convertToDate(time: TimeValue): string {
  return ionDateFormate(time, 'yyyy-MM-dd');
}

/** The half-day of a roll-call: 1 morning, 2 afternoon. */
export function isAm(time: TimeValue): 1 | 2 {
  return new Date(time).getHours() > 11 ? 2 : 1;
}

/** The local midnight that begins a day, or one some days later. */
export function midnight(time: TimeValue = Date.now(), days = 0): number {
  const date = new Date(time);
  return new Date(date.getFullYear(), date.getMonth(), date.getDate() + days).getTime();
}

/** The midnight that begins a week, which is that of its Monday. */
export function monday(time: TimeValue = Date.now()): number {
  return midnight(time, -((new Date(time).getDay() + 6) % 7));
}

/** The local midnight that begins a month, or one some months later. */
export function firstOfMonth(time: TimeValue = Date.now(), months = 0): number {
  const date = new Date(time);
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
