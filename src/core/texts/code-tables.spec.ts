import { convertDayOfWeek, labelOf, NATIONAL, USER_JOBPOSITION } from './code-tables';

describe('code tables', () => {
  it.each([
    [NATIONAL, 'tuJIA', '土家族'],
    [NATIONAL, 'Elf', 'Elf'],
    [USER_JOBPOSITION, 'TEACHER', '教师岗位'],
    [NATIONAL, 3, '3'],
    [USER_JOBPOSITION, null, ''],
  ])('returns the label of a code, whatever its case', (table, code, label) =>
    expect(labelOf(table, code)).toBe(label),
  );

  it.each([
    [0, '星期日'],
    [6, '星期六'],
    [7, ''],
    [-1, ''],
    [undefined, ''],
  ])('returns the name of the weekday %s', (day, name) => expect(convertDayOfWeek(day)).toBe(name));
});
