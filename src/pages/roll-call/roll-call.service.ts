import { Injectable, inject } from '@angular/core';
import {
  ApiService,
  UNREADABLE,
  listOf,
  refusedBecause,
  type PageResult,
  type Reply,
} from '../../core/requests/api.service';
import { mergeChanges, type Entries } from '../../core/requests/merge-changes';
import { NO_RIGHT } from '../../core/requests/http.service';
import type { Once } from '../../core/requests/once';
import { convertDayOfWeek } from '../../core/texts/code-tables';
import { withNumbers } from '../../core/texts/numbers';
import { pathSegment } from '../../core/texts/texts';

export type HalfDay = 1 | 2;
export const HALF_DAYS = [
  { id: 1, label: '上午' },
  { id: 2, label: '下午' },
] as const;

/** Why a pupil is missing: an id from `REASONS`. */
export type Reason = 2 | 3 | 4;
export const REASONS: readonly { id: Reason; label: string; short: string; colour: string }[] = [
  { id: 2, label: '病假', short: '病', colour: 'blue' },
  { id: 3, label: '事假', short: '事', colour: 'orange' },
  { id: 4, label: '旷课', short: '旷', colour: 'red' },
];

/** A class whose roll the user may call. */
export interface RollClass {
  id: string;
  name?: string;
  grade?: { id: string; name: string };
}

export interface Pupil {
  id: string;
  name?: string;
}

export interface MissingPupil {
  studentId: string;
  studentName?: string;
  state: Reason;
  remark?: string;
}

/** The reasons and remarks for missing pupils, by pupil id (as text). */
export type Marks = Entries<Required<Pick<MissingPupil, 'state' | 'remark'>>>;

/** Position of a day in its semester. */
export interface SchoolDay {
  /** 0 for Sunday. */
  dayOfWeek?: number;
  /** 1 in the first week, 0 outside the semesters. */
  weekOfSemester?: number;
}

const COUNTS = ['totalCount', 'normalCount', 'leaveSick', 'leavePersonal', 'absenceCount'] as const;
type Count = (typeof COUNTS)[number];

/** The record of a class on one day, with the numbers of both half-days. */
export interface RollCall extends SchoolDay, Partial<Record<`${Count}${'Am' | 'Pm'}`, number>> {
  id: string;
  classId: string;
  className: string;
  gradeId: string;
  gradeName: string;
  /** "yyyy-MM-dd" */
  date: string;
  amEnabled?: number;
  pmEnabled?: number;
}

export interface RollCallDetail {
  studentCheck: RollCall;
  itemList?: (MissingPupil & { timeType: HalfDay })[];
  creator?: { name: string };
}

/** Numbers of pupils, added up over all rolls that were called. */
const SUMS = ['total_count', 'normal_count', 'leave_sick', 'leave_personal', 'absence_count'] as const;
export type SchoolSums = Record<(typeof SUMS)[number], number>;
export interface SchoolStatistics {
  /** Number of pupils in the school. */
  count: number;
  result?: SchoolSums[];
}
export interface ClassStatistics extends Partial<SchoolSums> {
  grade_name: string;
  class_name: string;
  /** The share of present pupils, from 0 to 1. Missing if the roll wasn't called. */
  per?: number;
}

/** Identifies roll-calls in the option `changes` of `action`, and in `whenChanged`. */
export const ROLL_CALL = Symbol('roll call');
export const ALREADY_CALLED = '当前的时间已存在数据';
const REFUSED_AS_CALLED = refusedBecause(ALREADY_CALLED);

/** Numbers that the service may send as text. */
const NUMBERS = [
  ...['day', 'week', 'dayOfWeek', 'weekOfSemester', 'timeType', 'state', 'amEnabled', 'pmEnabled'],
  ...COUNTS.flatMap((name) => [`${name}Am`, `${name}Pm`]),
  ...['count', 'per', ...SUMS],
];

const PATH = '/v1/appapi/studentcheck';
const NO_DATA = '获取数据失败，请重试';
export const NO_TIME = '获取时间失败，请重试';

export const weekText = ({ weekOfSemester, dayOfWeek }: SchoolDay) =>
  `第${weekOfSemester ?? ''}周 ${convertDayOfWeek(dayOfWeek)}`;

export const isCalled = ({ amEnabled, pmEnabled }: Partial<RollCall>, half: HalfDay) =>
  (half === 1 ? amEnabled : pmEnabled) === 1;

export function countsOf(record: RollCall, half: HalfDay) {
  const count = (name: Count) => record[`${name}${half === 1 ? 'Am' : 'Pm'}`];
  return {
    total: count('totalCount'),
    present: count('normalCount'),
    sick: count('leaveSick'),
    personal: count('leavePersonal'),
    truant: count('absenceCount'),
  };
}

export const missingIn = ({ itemList }: Pick<RollCallDetail, 'itemList'>, half: HalfDay): MissingPupil[] =>
  (itemList ?? []).filter(({ timeType }) => timeType === half);

export const marksOf = (missing: readonly MissingPupil[]): Marks =>
  new Map(missing.map(({ studentId, state, remark }) => [`${studentId}`, { state, remark: remark ?? '' }]));

const haveSameMarks = (one: Marks, other: Marks) =>
  one.size === other.size && [...one].every(([id, mark]) => JSON.stringify(mark) === JSON.stringify(other.get(id)));

@Injectable({ providedIn: 'any' })
export class RollCallService {
  private readonly api = inject(ApiService);

  classes(): Promise<Reply<RollClass[]>> {
    return listOf(this.get('/classes', {}, '获取班级失败，请重试'));
  }

  pupils(classId: string): Promise<Reply<Pupil[]>> {
    return listOf(this.get(`/classes/${pathSegment(classId)}/students`, {}, '获取班级学生失败，请重试'));
  }

  records(classId: string, page: number): Promise<Reply<PageResult<RollCall>>> {
    return this.get('/page', { classId, page, limit: 20 });
  }

  /** Returns an empty object if no roll was called on that day. */
  async recordOfDay(classId: string, date: string): Promise<Reply<Partial<RollCall>>> {
    const reply = await this.get<Partial<RollCall> | undefined>('/record', { classId, date });
    return reply.ok ? { ok: true, data: reply.data ?? {} } : reply;
  }

  async record(id: string, refusalMessage = NO_DATA): Promise<Reply<RollCallDetail>> {
    const reply = await this.get<RollCallDetail | undefined>(`/${pathSegment(id)}`, {}, refusalMessage);
    return reply.ok ? (reply.data?.studentCheck ? { ok: true, data: reply.data } : UNREADABLE) : reply;
  }

  async schoolDay(date: string): Promise<Reply<SchoolDay>> {
    type TimeInfo = { day?: number; weekNum?: { week?: number } } | undefined;
    const reply = await this.get<TimeInfo>('/timeInfo', { date }, NO_TIME);
    if (!reply.ok) return reply;
    return { ok: true, data: { dayOfWeek: reply.data?.day, weekOfSemester: reply.data?.weekNum?.week || 0 } };
  }

  /** With `timeType` 0, returns the totals of the whole day. */
  statistics(date: string, timeType: HalfDay | 0): Promise<Reply<SchoolStatistics>> {
    return this.get('/statistics/school', { date, timeType });
  }

  classStatistics(date: string, timeType: HalfDay | 0): Promise<Reply<ClassStatistics[]>> {
    return listOf(this.get('/statistics/class', { date, timeType }));
  }

  /**
   * Calls the roll of a half-day. The service accepts this only once, so if the reply is lost and the user then changes
   * marks, the next attempt corrects the stored record.
   */
  call(
    record: Omit<Partial<RollCall>, 'id'>,
    half: HalfDay,
    missing: readonly MissingPupil[],
  ): Once<RollCall | null, readonly MissingPupil[]> {
    const { classId = '', date = '' } = record;
    let target: Partial<RollCall> = record;
    return {
      key: [classId, date, half].join(),
      content: missing,
      isUnique: true,
      send: () => this.send(target, half, missing),
      find: async ({ contents }) => {
        const stored = await this.recordOfDay(classId, date);
        if (!stored.ok) return stored;
        if (!isCalled(stored.data, half)) return undefined;
        const called = await this.record(`${stored.data.id}`);
        if (!called.ok) return called;
        const { studentCheck } = called.data;
        const storedMarks = marksOf(missingIn(called.data, half));
        if (haveSameMarks(storedMarks, marksOf(missing))) return { ok: true, data: studentCheck };
        // Marks that this page hasn't sent are from a colleague.
        if (!contents.some((one) => haveSameMarks(storedMarks, marksOf(one)))) return REFUSED_AS_CALLED;
        target = studentCheck;
        return undefined;
      },
    };
  }

  /**
   * Corrects the roll of a half-day. Keeps what colleagues have corrected since `original` was loaded. If the reply is
   * lost, adds the user's marks to `lostCorrections`.
   */
  async correct(
    original: RollCallDetail,
    half: HalfDay,
    missing: readonly MissingPupil[],
    lostCorrections: Marks[],
  ): Promise<Reply<RollCall | null>> {
    const reply = await this.record(original.studentCheck.id);
    if (!reply.ok) return reply;
    const { studentCheck } = reply.data;
    const stored = missingIn(reply.data, half);
    const storedMarks = marksOf(stored);
    const mine = marksOf(missing);
    const originalMarks = marksOf(missingIn(original, half));
    const marks = mergeChanges(storedMarks, { original: originalMarks, mine, sentVersions: lostCorrections });
    if (haveSameMarks(marks, storedMarks)) return { ok: true, data: studentCheck };
    const pupils = new Map([...missing, ...stored].map((one) => [`${one.studentId}`, one]));
    const corrected = [...pupils].flatMap(([id, { studentId, studentName }]) => {
      const mark = marks.get(id);
      return mark ? [{ studentId, studentName, ...mark }] : [];
    });
    const sent = await this.send(studentCheck, half, corrected);
    if (!sent.ok && !sent.refused) lostCorrections.push(mine);
    return sent;
  }

  private send(
    { id, date, classId, className, gradeId, gradeName, dayOfWeek, weekOfSemester }: Partial<RollCall>,
    timeType: HalfDay,
    studentCheckItemList: readonly MissingPupil[],
  ): Promise<Reply<RollCall | null>> {
    const studentCheck = { id, date, timeType, classId, className, gradeId, gradeName, dayOfWeek, weekOfSemester };
    const body = { studentCheck, studentCheckItemList };
    return withMessage(
      this.api.businessPost(PATH, body, 'attendance_url', id ? 'put' : 'post'),
      '数据提交失败，请重试',
    );
  }

  private get<T>(path: string, params: object, refusalMessage = NO_DATA): Promise<Reply<T>> {
    return withMessage(this.api.businessGet<T>(PATH + path, params, 'attendance_url'), refusalMessage);
  }
}

async function withMessage<T>(request: Promise<Reply<T>>, refusalMessage: string): Promise<Reply<T>> {
  const reply = await request;
  if (reply.ok) return { ok: true, data: withNumbers(reply.data, NUMBERS) };
  if (!reply.refused) return reply;
  return { ...reply, message: reply.status === 1104 ? NO_RIGHT : refusalMessage };
}
