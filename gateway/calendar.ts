/* Days and months begin at local midnight. The gateway and the app need the same time zone. */

/** Returns the start of the day of `time`, or of the day `days` later. */
export function midnight(time: number, days = 0): number {
  const date = new Date(time);
  return new Date(date.getFullYear(), date.getMonth(), date.getDate() + days).getTime();
}
export const monday = (time: number) => midnight(time, -((new Date(time).getDay() + 6) % 7));
/** Returns the start of the month of `time`, or of the month `months` later. */
export function firstOfMonth(time: number, months = 0): number {
  const date = new Date(time);
  return new Date(date.getFullYear(), date.getMonth() + months).getTime();
}

/** Formats a date as "2026-12-31". */
export function dayText(time: number): string {
  const date = new Date(time);
  return [date.getFullYear(), date.getMonth() + 1, date.getDate()].map((part) => `${part}`.padStart(2, '0')).join('-');
}

export interface Period {
  start: number;
  end: number;
}
/** Returns the period of a day such as "2026-12-31", or of a month such as "2026-12". */
export function periodOf(text: string): Period {
  const [year = NaN, month = NaN, day] = text.split('-').map(Number);
  const start = new Date(year, month - 1, day ?? 1).getTime();
  return { start, end: day ? midnight(start, 1) : firstOfMonth(start, 1) };
}

const FIXED_HOLIDAYS = /^(1\/1|4\/[45]|5\/[1-5]|10\/[1-7])$/;
/** Chinese New Year, the Dragon Boat Festival and the Mid-Autumn Festival, as month/day of the lunar calendar. */
const LUNAR_HOLIDAYS = /^(1\/[1-7]|5\/5|8\/15)$/;
const lunar = new Intl.DateTimeFormat('en-u-ca-chinese', { month: 'numeric', day: 'numeric' });
export function isHoliday(day: number): boolean {
  const date = new Date(day);
  return FIXED_HOLIDAYS.test(`${date.getMonth() + 1}/${date.getDate()}`) || LUNAR_HOLIDAYS.test(lunar.format(date));
}

/** Returns the midnights of all school days in a period. */
export function schoolDays({ start, end }: Period): number[] {
  const days: number[] = [];
  for (let day = midnight(start); day < end; day = midnight(day, 1)) {
    if (new Date(day).getDay() % 6 && !isHoliday(day)) days.push(day);
  }
  return days;
}
