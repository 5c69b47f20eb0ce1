import { convertDayOfWeek } from '../../core/texts/code-tables';
import { groupBy } from '../../core/texts/group-by';
import { fixDate, newestFirst } from '../../core/texts/times';
import { STATUS, leaveRow, type GroupType, type Leave, type Punch } from './attendance.service';

/** Whose month is shown. */
export interface MonthPerson {
  id: string;
  name: string;
  picture?: string;
  /** Class or department. */
  place?: string;
  bindType?: GroupType;
}

/** What is asked for: "yyyy-MM", and one status or none. */
export interface MonthQuery {
  person: MonthPerson;
  month: string;
  status: number | undefined;
}

/** A punch, or a leave that stands between them. */
export type Entry = Pick<Punch, 'attendanceDate' | 'attendanceStatus' | 'createTime'> & Partial<Punch>;

export interface Day {
  /** "yyyy-MM-dd" */
  date: string;
  entries: Entry[];
}

type Counted = Record<string, number | undefined>;
export type MonthReply = Counted & {
  attendanceRecordList?: Punch[];
  vacateInfoList?: Leave[];
  studentVacateInfoList?: Leave[];
  userInfo?: { organizations?: { name?: string }[] };
};

/** The same month is told by two requests, each with words of its own. */
export interface MonthKind {
  right: string;
  path: string;
  asks: (query: MonthQuery) => object;
  /** Under which name each status is counted. */
  counts: Record<number, string>;
  leaves: (reply: MonthReply) => Leave[] | undefined;
  /** Else the entries of a day stand as they came. */
  newestFirst: boolean;
  /** On how many days the person was there, if that can be told. */
  days: (reply: MonthReply, days: Day[], query: MonthQuery) => number | undefined;
}

const state = ({ status }: MonthQuery) => status ?? '';

export const PERSONAL: MonthKind = {
  right: 'personAtt:*',
  path: 'getOneAttendanceRecord',
  asks: (query) => ({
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
  newestFirst: true,
  // The days with a certain status aren't all.
  days: (_, days, { status }) => (status ? undefined : days.length),
};

export const CHILD: MonthKind = {
  right: 'childAtt:*',
  path: 'getData',
  asks: (query) => ({ id: query.person.id, attendanceDate: query.month, attendanceStatus: state(query) }),
  counts: { ...PERSONAL.counts, [STATUS.missing]: 'absenceCount', [STATUS.leave]: 'leaveCount' },
  leaves: ({ studentVacateInfoList }) => studentVacateInfoList,
  newestFirst: false,
  days: ({ attendanceTotal = 0 }) => attendanceTotal,
};

/** The entries of a month by days, in the order of each day's first one; leave comes after the punches. */
export function daysOf(kind: MonthKind, reply: MonthReply): Day[] {
  const entries: Entry[] = [...(reply.attendanceRecordList ?? []), ...(kind.leaves(reply) ?? []).map(leaveRow)];
  const days = [...groupBy(entries, ({ attendanceDate }) => attendanceDate)];
  return days.map(([date, entries]) => ({ date, entries: kind.newestFirst ? entries.sort(newestFirst) : entries }));
}

/** A day as the lists name it, from "yyyy-MM-dd". */
export function withWeekday(day = ''): string {
  return `${day}\u00a0\u00a0${convertDayOfWeek(new Date(fixDate(day)).getDay())}`;
}
