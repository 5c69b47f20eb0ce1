/*
 * Checks the time helpers against a clock that is frozen at 10:00 on 31 January 2024 before each
 * case and released afterwards. Texts without a zone are read as local time while many expected
 * values are fixed instants, so the results hold where the local zone is UTC+8. Picker values
 * differ: they carry China time written as UTC, and the helpers shift them by eight hours whatever
 * the local zone is.
 */
import { vi } from 'vitest';
import {
  audioDurationTimeFormat,
  convertToDate,
  convertToDate1,
  firstOfMonth,
  fixDate,
  fixTime,
  fixTimeArea,
  getMonthStartAndEnd,
  getRefeshTime,
  getWeekStartAndEnd,
  ionDateFormate,
  isAm,
  mToMs,
  millisecondsOf,
  newestFirst,
  oldestFirst,
  publishTimeFormat,
  toPicker,
} from './times';

const at = (text: string) => new Date(text);
/**
 * Drops the time of day, which getWeekStartAndEnd takes from the clock and getMonthStartAndEnd
 * sets to midnight.
 */
const days = ({ startDate, endDate }: { startDate: Date; endDate: Date }) => [startDate, endDate].map(convertToDate);

describe('times', () => {
  beforeEach(() => vi.useFakeTimers({ now: at('2024-01-31T10:00:00') }));
  afterEach(() => vi.useRealTimers());

  it('reads the value of a picker as a time in UTC+8', () => {
    expect(fixTime('2024-03-05T09:30:00.000Z')).toBe(Date.UTC(2024, 2, 5, 1, 30) / 1000);
    expect(fixTimeArea('2024-03-05T09:30:00.000Z')).toBe('2024-03-05T01:30:00.000Z');
  });

  // Numbers and texts of digits are multiplied by 1000, but a date text already parses to
  // milliseconds. The text "0" has its own branch in the pattern, which otherwise wants at least
  // nine digits.
  it.each([
    [1709602200, 1709602200000],
    ['1709602200', 1709602200000],
    ['2024-03-05 09:30:00', 1709602200000],
    [0, 0],
    ['0', 0],
    ['', NaN],
    [undefined, NaN],
  ])('converts %j to %d ms', (seconds, ms) => expect(mToMs(seconds)).toBe(ms));

  // The form with slashes is parsed first, so "2024-03-05" means local midnight, which is 16:00
  // UTC on the day before. Texts with a "T" fail in that form and are parsed again with their
  // hyphens.
  it.each([
    [1709602200000, '2024-03-05T01:30:00Z'],
    ['1709602200000', '2024-03-05T01:30:00Z'],
    ['2024-03-05 09:30:00', '2024-03-05T01:30:00Z'],
    ['2024/3/5 9:30', '2024-03-05T01:30:00Z'],
    ['2024-03-05T09:30:00', '2024-03-05T01:30:00Z'],
    ['2024-03-05T01:30:00.000Z', '2024-03-05T01:30:00Z'],
    ['2024-03-05T01:30:00.000+0000', '2024-03-05T01:30:00Z'],
    ['2024-03-05', '2024-03-04T16:00:00Z'],
    // Birthdays before 2001 have fewer than 13 digits, and birthdays before 1970 are negative.
    [31507200000, '1970-12-31T16:00:00Z'],
    [-315648000000, '1959-12-31T16:00:00Z'],
    ['-315648000000', '1959-12-31T16:00:00Z'],
    // A year, not milliseconds.
    ['2026', '2026-01-01T00:00:00Z'],
  ])('reads %j as %s', (time, instant) => {
    expect(millisecondsOf(time)).toBe(Date.parse(instant));
    // A picker value runs eight hours ahead of the real instant, the same shift that fixTime takes
    // off again.
    expect(Date.parse(toPicker(time))).toBe(Date.parse(instant) + 8 * 3_600_000);
  });

  it('returns NaN or "" for invalid times', () => {
    expect([null, undefined, '', '不详'].map((time) => millisecondsOf(time))).toEqual([NaN, NaN, NaN, NaN]);
    expect([null, '', '不详'].map((time) => publishTimeFormat(time))).toEqual(['', '', '']);
  });

  it('sorts records by time, whatever the format of the times', () => {
    const records = ['1709602200000', undefined, '2024-03-05 09:31:00', 1709602100000].map((createTime) => ({
      createTime,
    }));
    // The record without a time counts as 0 and comes first. Then follow 1709602100000,
    // 1709602200000 and 09:31, which is 1709602260000. No two are equal, so newestFirst gives the
    // exact reverse.
    const order = [1, 3, 0, 2].map((index) => records[index]);
    expect(records.toSorted(oldestFirst)).toEqual(order);
    expect(records.toSorted(newestFirst)).toEqual(order.toReversed());
  });

  it('reads dates as local time and keeps numbers', () => {
    expect(fixDate('2024-03-05 09:30:00')).toBe(at('2024-03-05T09:30:00').getTime());
    expect(fixDate('2024-03-05')).toBe(at('2024-03-05T00:00:00').getTime());
    expect(fixDate(5)).toBe(5);
  });

  it('adds a time stamp to addresses with and without a query', () => {
    expect(getRefeshTime('https://a.cn/b')).toBe(`https://a.cn/b?timestamp=${Date.now()}`);
    expect(getRefeshTime('https://a.cn/b?c=1')).toBe(`https://a.cn/b?c=1&timestamp=${Date.now()}`);
  });

  // Units round down, so 3599 seconds are 59 minutes. A time one minute ahead gives -1 minutes,
  // which is below 1 and reads as 刚刚.
  it.each([
    [-60, '刚刚'],
    [59, '刚刚'],
    [60, '1分钟前'],
    [3599, '59分钟前'],
    [3600, '1小时前'],
    [86399, '23小时前'],
    [86400, '1天前'],
    [400 * 86400, '400天前'],
  ])('formats an age of %d seconds as %s', (age, text) =>
    expect(publishTimeFormat(Date.now() - age * 1000)).toBe(text),
  );

  // 3665 seconds are 61 minutes and 5 seconds; 61 % 60 leaves 1 minute. parseInt cuts 12.7 to 12
  // and turns Infinity into NaN, which gives "".
  it.each([
    [0, '00"'],
    [12.7, '12"'],
    [60, `01'00"`],
    [3665, `01'05"`],
    [-1, ''],
    [NaN, ''],
    [Infinity, ''],
  ])('formats a duration of %d seconds as %s', (length, text) => expect(audioDurationTimeFormat(length)).toBe(text));

  // Tokens of two letters are padded and others aren't, so "fff" shows 8 milliseconds as 8.
  it.each([
    [undefined, '2024-03-05T14:07:09+08:00'],
    ['yyyyMMddHHmmss', '20240305140709'],
    ['yy/M/D h:m:s fff', '24/3/5 2:7:9 8'],
  ])('formats a date with the format %s as %s', (format, text) =>
    expect(ionDateFormate(at('2024-03-05T14:07:09.008'), format)).toBe(text),
  );

  it.each([
    ['2024-03-05T11:59:00', '2024/3/5 上午', 1],
    // The afternoon begins at noon in `isAm`, but at 13:00 in `convertToDate1`.
    ['2024-03-05T12:30:00', '2024/3/5 上午', 2],
    ['2024-03-05T13:00:00', '2024/3/5 下午', 2],
  ])('finds the half-day of %s', (time, text, half) => {
    expect(convertToDate1(time)).toBe(text);
    expect(isAm(time)).toBe(half);
  });

  // Sunday is day 0, and (0 + 6) % 7 goes back 6 days, so 10 March still belongs to the week of 4
  // March.
  it.each([
    ['2024-03-10T23:00:00', 0, ['2024-03-04', '2024-03-10']],
    ['2024-03-04T00:30:00', 0, ['2024-03-04', '2024-03-10']],
    ['2024-01-03T12:00:00', -1, ['2023-12-25', '2023-12-31']],
  ])('finds the week of %s, moved by %d weeks', (now, n, week) => {
    vi.setSystemTime(at(now));
    expect(days(getWeekStartAndEnd(n))).toEqual(week);
  });

  // The clock stands on the 31st, a day that February lacks. The functions therefore build dates
  // from day 1 or day 0: day 0 of March is 29 February 2024.
  it.each([
    [0, ['2024-01-01', '2024-01-31']],
    [1, ['2024-02-01', '2024-02-29']],
    [-1, ['2023-12-01', '2023-12-31']],
  ])('finds the month %d months after January', (n, month) => {
    expect(days(getMonthStartAndEnd(n))).toEqual(month);
    expect(convertToDate(firstOfMonth(Date.now(), n))).toBe(month[0]);
  });
});
