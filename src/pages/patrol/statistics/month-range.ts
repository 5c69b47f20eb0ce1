/*
 * Converts between month texts and the time at which a month begins, and lists or checks ranges of
 * them.
 */
import { firstOfMonth, ionDateFormate } from '../../../core/texts/times';

/** Months as "yyyy-MM", both ends included. */
export interface StatisticsMonthRange {
  startDate: string;
  endDate: string;
}

const MONTH = 'yyyy-MM';
export const monthText = (time: number) => ionDateFormate(time, MONTH);
/**
 * "2020-11" becomes "2020/11/01", since JavaScript reads a hyphenated ISO date as UTC rather than
 * local time.
 */
export const monthOf = (text: string) => firstOfMonth(`${text.replace('-', '/')}/01`);

/** Returns the current month and the three before it. */
export function lastMonths(): StatisticsMonthRange {
  return { startDate: monthText(firstOfMonth(Date.now(), -3)), endDate: monthText(Date.now()) };
}

/**
 * A start after the end gives an empty list.
 */
export function getMonthBetween({ startDate, endDate }: StatisticsMonthRange): string[] {
  const months: string[] = [];
  for (let month = monthOf(startDate); month <= monthOf(endDate); month = firstOfMonth(month, 1)) {
    months.push(monthText(month));
  }
  return months;
}

export function rangeProblem(start: number, end: number): string | undefined {
  // Counts months since year 0, so years need no special case: 2020-11 is 24250 and 2021-04 is
  // 24255, a distance of 5.
  const months = [start, end].map((time) => new Date(time)).map((date) => date.getFullYear() * 12 + date.getMonth());
  const distance = months[1]! - months[0]!;
  if (distance < 0) return '开始月份不能大于结束月份';
  if (distance === 0) return '最少选择2个月份';
  return distance > 5 ? '最多选择6个月份' : undefined;
}
