/* Days begin at midnight where the gateway runs, which is where the phone is, too. */

/** The midnight that begins a day, or one some days later. */
export function midnight(time: number, days = 0): number {
  const date = new Date(time);
  return new Date(date.getFullYear(), date.getMonth(), date.getDate() + days).getTime();
}
export const monday = (time: number) => midnight(time, -((new Date(time).getDay() + 6) % 7));
/** The first day of a month, or of one some months later. */
export function firstOfMonth(time: number, months = 0): number {
  const date = new Date(time);
  return new Date(date.getFullYear(), date.getMonth() + months).getTime();
}

const FIXED_HOLIDAYS = /^(1\/1|4\/[45]|5\/[1-5]|10\/[1-7])$/;
/** New year, the dragon boat festival and the moon festival. */
const LUNAR_HOLIDAYS = /^(1\/[1-7]|5\/5|8\/15)$/;
const lunar = new Intl.DateTimeFormat('en-u-ca-chinese', { month: 'numeric', day: 'numeric' });
export function isHoliday(day: number): boolean {
  const date = new Date(day);
  return FIXED_HOLIDAYS.test(`${date.getMonth() + 1}/${date.getDate()}`) || LUNAR_HOLIDAYS.test(lunar.format(date));
}
