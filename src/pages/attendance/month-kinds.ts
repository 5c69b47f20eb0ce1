import { convertDayOfWeek } from '../../core/texts/code-tables';
import { groupBy } from '../../core/texts/group-by';
import { fixDate, newestFirst } from '../../core/texts/times';
import { STATUS, leaveEntry, type Entry, type GroupType, type Leave, type Punch } from './attendance.service';

export interface MonthPerson {
  id: string;
  name: string;
  picture?: string;
  /** Class or department. */
  place?: string;
  bindType?: GroupType;
}

export interface MonthQuery {
  person: MonthPerson;
  /** "yyyy-MM" */
  month: string;
  /** Undefined for all statuses. */
  status: number | undefined;
}

export interface Day {
  /** "yyyy-MM-dd" */
  date: string;
  entries: Entry[];
}

type Counts = Record<string, number | undefined>;
export type MonthReply = Counts & {
  attendanceRecordList?: Punch[];
  vacateInfoList?: Leave[];
  studentVacateInfoList?: Leave[];
  userInfo?: { organizations?: { name?: string }[] };
};

/** The request for a person's attendance in a month, and its reply. */
export interface MonthKind {
  permission: string;
  path: string;
  params: (query: MonthQuery) => object;
  /** Names of the counts in the reply, by status. */
  counts: Record<number, string>;
  leaves: (reply: MonthReply) => Leave[] | undefined;
  /** Whether to sort the entries of a day, newest first. */
  sortsEntries: boolean;
  /** Returns the number shown as "出勤天数", if known. */
  presentDays: (reply: MonthReply, days: Day[], query: MonthQuery) => number | undefined;
}

const state = ({ status }: MonthQuery) => status ?? '';

export const PERSONAL: MonthKind = {
  permission: 'personAtt:*',
  path: 'getOneAttendanceRecord',
  params: (query) => ({
    personId: query.person.id,
    monthTimeParameter: query.month,
    bindType: query.person.bindType,
    state: state(query),
  }),
  counts: {
    [STATUS.late]: 'beLateCount',
    [STATUS.early]: 'leaveEarlyCount',
    [STATUS.truant]: 'truantCount',
    [STATUS.missing]: 'leaveCount',
    [STATUS.leave]: 'vacateCount',
  },
  leaves: ({ vacateInfoList }) => vacateInfoList,
  sortsEntries: true,
  // Counts every day with an entry, even days of absence. With `status`, the reply contains only the days with this
  // status, so the number is unknown.
  presentDays: (_, days, { status }) => (status ? undefined : days.length),
};

export const CHILD: MonthKind = {
  permission: 'childAtt:*',
  path: 'getData',
  params: (query) => ({ id: query.person.id, attendanceDate: query.month, attendanceStatus: state(query) }),
  // Unlike in `PERSONAL`, `leaveCount` counts leave.
  counts: { ...PERSONAL.counts, [STATUS.missing]: 'absenceCount', [STATUS.leave]: 'leaveCount' },
  leaves: ({ studentVacateInfoList }) => studentVacateInfoList,
  sortsEntries: false,
  presentDays: ({ attendanceTotal = 0 }) => attendanceTotal,
};

/** The days keep the order of the reply. Days with only leave come last. */
export function daysOf(kind: MonthKind, reply: MonthReply): Day[] {
  const entries: Entry[] = [...(reply.attendanceRecordList ?? []), ...(kind.leaves(reply) ?? []).map(leaveEntry)];
  const days = [...groupBy(entries, ({ attendanceDate }) => attendanceDate)];
  return days.map(([date, entries]) => ({ date, entries: kind.sortsEntries ? entries.sort(newestFirst) : entries }));
}

export function withWeekday(day = ''): string {
  return `${day}\u00a0\u00a0${convertDayOfWeek(new Date(fixDate(day)).getDay())}`;
}
