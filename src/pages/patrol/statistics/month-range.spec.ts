/*
 * Checks the listing of months and the limits of a range, with cases that cross the end of a year.
 */
import { getMonthBetween, monthOf, rangeProblem } from './month-range';

it('a range contains all its months, across the end of a year', () => {
  expect(getMonthBetween({ startDate: '2020-11', endDate: '2021-02' })).toEqual([
    '2020-11',
    '2020-12',
    '2021-01',
    '2021-02',
  ]);
});

// November to April is a distance of five but six months, the longest range accepted.
it.each([
  ['2020-11', '2021-04', undefined],
  ['2020-11', '2021-05', '最多选择6个月份'],
  ['2020-11', '2020-11', '最少选择2个月份'],
  ['2021-11', '2020-11', '开始月份不能大于结束月份'],
])('the range from %s to %s has the message %s', (start, end, message) => {
  expect(rangeProblem(monthOf(start), monthOf(end))).toBe(message);
});
