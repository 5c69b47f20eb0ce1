import { Injectable, inject } from '@angular/core';
import { refusalText } from '../../core/dialogs/util.service';
import { ApiService, type Reply } from '../../core/requests/api.service';
import { withNumbers } from '../../core/texts/numbers';
import { NAMELESS, pathSegment, sameId } from '../../core/texts/texts';
import { ionDateFormate, mToMs } from '../../core/texts/times';
import type { GroupKind } from './group-kinds';

/** Who is counted: the pupils of a class, or the staff of a department. */
export type GroupType = '0' | '1';

/** A person as the lists of a class or a department name them. */
export interface Attendant {
  userId: string;
  name: string;
  photo?: string;
}

interface Attended {
  /** Larger is later. */
  createTime?: number;
  students?: Attendant;
  staffs?: Attendant;
}

export interface Punch extends Attended {
  id: string;
  /** "yyyy-MM-dd" */
  attendanceDate: string;
  /** Shown as it comes; a missing punch has none. */
  attendanceTime?: string;
  attendanceType?: number;
  attendanceStatus: number;
  attendanceImageUrl?: string;
}

/** A granted leave; its times are server seconds. */
export interface Leave extends Attended {
  startTime: number;
  endTime: number;
}

export const STATUS = { normal: 1, late: 2, missing: 4, early: 5, leave: 6, truant: 11 } as const;

/** Under which name each status of a group is counted. */
const COUNTED = {
  1: 'normalCount',
  2: 'beLateCount',
  4: 'leaveCount',
  5: 'leaveEarlyCount',
  6: 'vacateCount',
  11: 'truantCount',
} as const;
/** Names of the numbers that services may write as texts. */
const NUMBERS = [
  ...['attendanceType', 'attendanceStatus', 'sort'],
  ...[...Object.values(COUNTED), 'absenceCount', 'attendanceTotal'],
  ...['allNum', 'normalNum', 'lateNum', 'earlyNum', 'leaveNum', 'noneNum'],
];
type Counts = Partial<Record<(typeof COUNTED)[keyof typeof COUNTED], number>>;

/** How a status reads where a class or a department is counted. */
export const STATUS_LABELS: Readonly<Record<number, string>> = {
  1: '正常签到',
  2: '迟到',
  4: '未打卡',
  5: '早退',
  6: '请假',
  11: '旷课',
};

/** How it reads in the month of one person. */
export const PERSONAL_LABELS: Readonly<Record<number, string>> = { ...STATUS_LABELS, 1: '正常打卡', 4: '未签' };

/** A punch or a leave in a list. */
export type Row = Attended & Pick<Punch, 'attendanceDate' | 'attendanceStatus' | 'attendanceTime'>;

/** A leave as a row between punches: it stands at the day on which it begins. */
export function leaveRow(leave: Leave): Leave & Row {
  const { startTime: start, endTime: end } = leave;
  const told = (seconds: number, format: string) => (seconds ? ionDateFormate(mToMs(seconds), format) : '');
  const day = told(start, 'yyyy-MM-dd');
  const until = told(end, day === told(end, 'yyyy-MM-dd') ? 'HH:mm' : 'MM/dd HH:mm');
  return {
    ...leave,
    attendanceDate: day,
    attendanceTime: `${told(start, 'HH:mm')} - ${until}`,
    attendanceStatus: STATUS.leave,
  };
}

/** The person whose month is opened from a list. */
export interface PersonOfList {
  domainUserId: string;
  name: string;
  profile: { avatar?: string };
  className: string;
  /** The day of the row that was tapped, "yyyy-MM-dd". */
  signTime: string;
  orgId: string;
  bindType: GroupType;
}

/** A class or a department. */
export interface Group {
  id: string;
  /** Its name, a class's with the grade. */
  label: string;
  /** How many belong to it; not always known. */
  count?: number;
  /** Takes the follow back; a new one may lack it until the groups are read again. */
  followId?: string;
}

export interface Groups {
  followed: readonly Group[];
  others: readonly Group[];
}

/** What the service tells of the groups; `count` goes by their ids. */
interface FollowData {
  list?: { id: string; name?: string; grade?: { name?: string } }[];
  followList?: { id: string; bindId: string }[];
  count?: Record<string, number>;
}

/** A day ("yyyy-MM-dd") or a month ("yyyy-MM") of a group. */
export interface Report {
  period: string;
  orgId: string;
}

@Injectable({ providedIn: 'any' })
export class AttendanceService {
  private readonly api = inject(ApiService);

  async groups({ type }: GroupKind): Promise<Reply<Groups>> {
    const reply = await this.get<FollowData | null>('attendancefollow/getClassOrOrganization', { type });
    return reply.ok ? { ok: true, data: groupsOf(reply.data ?? {}) } : reply;
  }

  /** Answers with the new follow, if the service tells it. */
  follow({ type }: GroupKind, userId: string, { id }: Group): Promise<Reply<{ id?: string } | null>> {
    const body = { userId, bindId: id, bindType: type };
    return this.api.businessPost('/v1/appapi/attendancefollow', body, 'attendance_url');
  }

  unfollow(followId: string): Promise<Reply<unknown>> {
    return this.api.businessDelete(`/v1/appapi/attendancefollow/${pathSegment(followId)}`, 'attendance_url');
  }

  /** Person-times by their status. */
  async counts(kind: GroupKind, report: Report): Promise<Reply<Record<number, number>>> {
    const path = `attendancerecord/get${kind.path}AttendanceRecord`;
    const reply = await this.get<Counts | null>(path, query(kind, report));
    if (!reply.ok) return reply;
    const counts = Object.entries(COUNTED).map(([status, name]) => [status, reply.data?.[name] || 0]);
    return { ok: true, data: Object.fromEntries(counts) };
  }

  /** Who is behind one of the counts. */
  async rows(kind: GroupKind, report: Report, state: string): Promise<Reply<Row[]>> {
    const ask = <T>(list: string) =>
      this.get<{ attendanceRecordList?: T[] } | null>(`attendancerecord/${list}`, { ...query(kind, report), state });
    if (state === `${STATUS.leave}`) {
      const reply = await ask<Leave>(`get${kind.path}VacateRecord`);
      return reply.ok ? { ok: true, data: (reply.data?.attendanceRecordList ?? []).map(leaveRow) } : reply;
    }
    const reply = await ask<Punch>(`find${kind.path}AttendanceRecordByState`);
    return reply.ok ? { ok: true, data: reply.data?.attendanceRecordList ?? [] } : reply;
  }

  /** A refusal says what its code means: the service's own words aren't for the user. */
  async get<T>(path: string, params: object): Promise<Reply<T>> {
    const reply = await this.api.businessGet<T>(`/v1/appapi/${path}`, params, 'attendance_url');
    if (reply.ok) return { ok: true, data: withNumbers(reply.data, NUMBERS) };
    return reply.refused ? { ...reply, message: refusalText(reply.status) } : reply;
  }
}

function query({ type }: GroupKind, { period, orgId }: Report) {
  return { [period.length > 7 ? 'dayTimeParameter' : 'monthTimeParameter']: period, orgId, bindType: type };
}

/** Those that the user follows stand in the order of the follows. */
export function groupsOf({ list = [], followList = [], count }: FollowData): Groups {
  const groups = list.map(({ id, name, grade }): Group => {
    return { id, label: `${grade?.name ?? ''}${name ?? ''}` || NAMELESS, count: count ? count[id] : 0 };
  });
  return {
    followed: followList.flatMap(({ id, bindId }) => {
      const group = groups.find((one) => sameId(one.id, bindId));
      return group ? [{ ...group, followId: id }] : [];
    }),
    others: groups.filter(({ id }) => !followList.some(({ bindId }) => sameId(id, bindId))),
  };
}
