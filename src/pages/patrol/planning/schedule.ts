import { firstOfMonth, ionDateFormate, midnight, monday } from '../../../core/texts/times';
import type { PatrolCycle, PatrolTimeStr } from '../patrol';

/* The schedule of a plan. A day or month is the local midnight at which it begins. */

const WEEK_MS = 7 * 24 * 3_600_000;
export const WEEKDAYS = ['周一', '周二', '周三', '周四', '周五', '周六', '周日'];

/** The days of a monthly plan: dates, weekdays (" 周一  周四 ") or weeks of the month (" 第一周 "). */
export type MonthTime = { type: 'DAY'; time: number[] } | { type: 'WEEKDAY' | 'WEEK'; time: string };

/** The schedule in the form for a new plan. Each `PatrolCycle` uses only some of the fields. */
export interface Schedule {
  /** Ascending days or months. A weekly plan has only its first and last day. */
  dates: number[];
  startTime?: string;
  endTime?: string;
  /** Whether overdue tasks are completed automatically. */
  autoComplete: boolean;
  /** Labels in the order chosen. */
  weekdays: string[];
  /** The weekday of the reminder: 1 is Monday, null means no reminder. */
  pushWeek: number | null;
  monthTime?: MonthTime;
}

export const NOTHING_PLANNED: Schedule = { dates: [], autoComplete: false, weekdays: [], pushWeek: 5 };

const ascending = (a: number, b: number) => a - b;
/** Joins labels as the service stores them, such as " 周一  周四 ". */
export const spaced = (labels: readonly string[]) => labels.map((label) => ` ${label} `).join('');

/** Adding a second date also adds the dates between the two. */
export function toggleDate(
  dates: readonly number[],
  date: number,
  between: (from: number, to: number) => number[],
): number[] {
  if (dates.includes(date)) return dates.filter((one) => one !== date);
  const [first, last, ...more] = [...dates, date].sort(ascending) as [number, number?, ...number[]];
  if (last === undefined) return [first];
  return more.length ? [first, last, ...more] : [first, ...between(first, last), last];
}

const timesBetween = (step: (time: number, count: number) => number) => (from: number, to: number) => {
  const times: number[] = [];
  for (let time = step(from, 1); time < to; time = step(time, 1)) times.push(time);
  return times;
};
export const daysBetween = timesBetween(midnight);
export const monthsBetween = timesBetween(firstOfMonth);

/** Counts the calendar weeks (from Monday) that a period touches. */
export function weekCount(from: number, to: number): number {
  return Math.round((monday(to) - monday(from)) / WEEK_MS) + 1;
}

export function countPatrols(type: PatrolCycle, dates: readonly number[]): number {
  return type === 'WEEK' && dates.length ? weekCount(dates[0]!, dates.at(-1)!) : dates.length;
}

function daysWithin(days: readonly number[], months: readonly number[]): string[] {
  return months
    .flatMap((month) => days.filter((day) => firstOfMonth(day) === month))
    .map((day) => ionDateFormate(day, 'yyyy-MM-dd'));
}

export function monthTimeText(rule: MonthTime | undefined, months: readonly number[]): string {
  return rule?.type === 'DAY' ? daysWithin(rule.time, months).join() : (rule?.time ?? '');
}

/** Returns the schedule of a plan as JSON text for the service. */
export function timeStr(type: PatrolCycle, schedule: Schedule): string {
  const { dates, startTime, endTime, weekdays, pushWeek, monthTime } = schedule;
  const time: PatrolTimeStr = { startTime, endTime };
  if (type === 'WEEK') Object.assign(time, { weekday: spaced(weekdays), pushWeek });
  if (type === 'MONTH' && monthTime) {
    time.monthTime = { time: monthTimeText(monthTime, dates), type: monthTime.type };
  }
  if (type === 'SPECIAL') time.time = dates.map((day) => ionDateFormate(day, 'yyyy/MM/dd')).join();
  return JSON.stringify(time);
}
