export interface PunchNumbers {
  /** All persons, including those on leave. */
  allNum?: number;
  normalNum?: number;
  lateNum?: number;
  earlyNum?: number;
  leaveNum?: number;
  noneNum?: number;
}

type Column = readonly [label: string, unit: string, number: number];

/**
 * Returns the columns for a punch point. If `sort` is odd, persons arrive and can be late. Otherwise, they go home and
 * can be too early.
 */
export function columnsOf(numbers: PunchNumbers, sort = 0): [Column, Column, Column, Column, Column] {
  const { allNum = 0, normalNum = 0, lateNum = 0, earlyNum = 0, leaveNum = 0, noneNum = 0 } = numbers;
  return [
    ['应考勤人数', '人', allNum - leaveNum],
    ['正常人数', '人次', normalNum],
    sort % 2 ? ['迟到人数', '人次', lateNum] : ['早退人数', '人次', earlyNum],
    ['请假人数', '人次', leaveNum],
    ['缺卡人数', '人次', noneNum],
  ];
}

/** Returns the percentage of the expected persons who punched, on time or not. */
export function rateOf(numbers: PunchNumbers, sort?: number): string {
  const [[, , expected], [, , normal], [, , other]] = columnsOf(numbers, sort);
  return expected > 0 ? `${Math.round(((normal + other) * 10_000) / expected) / 100}%` : '0%';
}
