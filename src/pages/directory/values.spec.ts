/*
 * Checks in tables how birthdays are formatted and turned into ages, and how identity numbers are
 * masked.
 */
import { formatTime } from '../../core/texts/days';
import { ageOf, maskedChildNumber, maskedNumber } from './values';

describe('values of the directory', () => {
  // ageOf reads the current time, so the clock is fixed. Months count from 0, which makes this 5
  // March 2026.
  beforeAll(() => vi.useFakeTimers({ now: new Date(2026, 2, 5) }));
  afterAll(() => vi.useRealTimers());

  // Years have 365 days here. From 2017/03/07 it is 3285 days, exactly 9 years. One day more gives
  // 3286 days, rounded up to 10.
  it.each([
    [new Date(2014, 2, 5).getTime(), '2014/03/05', 13],
    ['2014-03-05', '2014/03/05', 13],
    ['2014-03-05T00:00:00.000+08:00', '2014/03/05', 13],
    [new Date(2017, 2, 7).getTime(), '2017/03/07', 9],
    [new Date(2017, 2, 6).getTime(), '2017/03/06', 10],
    ['不详', '', 0],
    ['', '', 0],
    [undefined, '', 0],
  ])('the birthday %s is shown as "%s", with the age %s', (time, day, age) => {
    expect(formatTime(time, 'yyyy/MM/dd')).toBe(day);
    expect(ageOf(time)).toBe(age);
  });

  it.each([
    ['330702201402025023', '330************023', '****23'],
    [330702201402025, '330************025', '****25'],
    ['ABCD', 'ABC************BCD', '****CD'],
    ['', '', ''],
    [undefined, '', ''],
  ])('the identity number %s is masked as "%s", and for a child as "%s"', (number, masked, child) => {
    expect([maskedNumber(number), maskedChildNumber(number)]).toEqual([masked, child]);
  });
});
