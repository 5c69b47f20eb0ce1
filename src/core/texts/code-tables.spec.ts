import { convertDayOfWeek, labelOf, NATIONAL, USER_JOBPOSITION } from './code-tables';

describe('code tables', () => {
  it.each([
    ['tuJIA', '土家族', NATIONAL],
    ['Elf', 'Elf', NATIONAL],
    ['TEACHER', '教师岗位', USER_JOBPOSITION],
    [3, '3', NATIONAL],
    [null, '', USER_JOBPOSITION],
  ])('labels the code %j as "%s"', (code, label, table) => expect(labelOf(table, code)).toBe(label));

  it.each([
    [0, '星期日'],
    [6, '星期六'],
    [7, ''],
    [-1, ''],
    [undefined, ''],
  ])('returns the name of the weekday %s', (day, name) => expect(convertDayOfWeek(day)).toBe(name));
});
