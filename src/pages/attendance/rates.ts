/** How many persons did what at a punch point. */
export interface PunchNumbers {
  /** Whom the point is for, those on leave included. */
  allNum?: number;
  normalNum?: number;
  lateNum?: number;
  earlyNum?: number;
  leaveNum?: number;
  noneNum?: number;
}

type Column = readonly [label: string, unit: string, number: number];

/** What is told of a punch point. One comes at the odd ones of a day, maybe late, and leaves at the others. */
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

/** Who punched, of those who had to. */
export function rateOf(numbers: PunchNumbers, sort?: number): string {
  const [[, , expected], [, , normal], [, , other]] = columnsOf(numbers, sort);
  return expected > 0 ? `${Math.round(((normal + other) * 10_000) / expected) / 100}%` : '0%';
}
