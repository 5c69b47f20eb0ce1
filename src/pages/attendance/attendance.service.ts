import { Injectable, inject } from '@angular/core';
import { refusalText } from '../../core/dialogs/util.service';
import { ApiService, type Reply } from '../../core/requests/api.service';
import { withNumbers } from '../../core/texts/numbers';
import { NAMELESS, pathSegment, sameId } from '../../core/texts/texts';
import { ionDateFormate, mToMs } from '../../core/texts/times';
import type { GroupKind } from './group-kinds';

/** '0' for the students of a class, '1' for the staff of a department. */
export type GroupType = '0' | '1';

export interface Attendee {
  userId: string;
  name: string;
  photo?: string;
}

export interface Punch {
  id: string;
  createTime?: number;
  /** The person, if a student. */
  students?: Attendee;
  /** The person, if a staff member. */
  staffs?: Attendee;
  /** "yyyy-MM-dd" */
  attendanceDate: string;
  /** Shown unchanged. Empty or undefined if the person didn't punch. */
  attendanceTime?: string;
  attendanceType?: number;
  attendanceStatus: number;
  attendanceImageUrl?: string;
}

/** Granted leave. `startTime` and `endTime` are in epoch seconds. */
export interface Leave extends Pick<Punch, 'createTime' | 'students' | 'staffs'> {
  startTime: number;
  endTime: number;
}

export const STATUS = { normal: 1, late: 2, missing: 4, early: 5, leave: 6, truant: 11 } as const;

/** The service's names for the counts, by status. `leaveCount` counts missing punches, not leave. */
const COUNT_NAMES = {
  1: 'normalCount',
  2: 'beLateCount',
  4: 'leaveCount',
  5: 'leaveEarlyCount',
  6: 'vacateCount',
  11: 'truantCount',
} as const;
/** Numbers that the service may send as text. */
const NUMBERS = [
  ...['attendanceType', 'attendanceStatus', 'sort'],
  ...[...Object.values(COUNT_NAMES), 'absenceCount', 'attendanceTotal'],
  ...['allNum', 'normalNum', 'lateNum', 'earlyNum', 'leaveNum', 'noneNum'],
];
type Counts = Partial<Record<(typeof COUNT_NAMES)[keyof typeof COUNT_NAMES], number>>;

/** Labels in the reports of a class or department, by status. */
export const STATUS_LABELS: Readonly<Record<number, string>> = {
  1: '正常签到',
  2: '迟到',
  4: '未打卡',
  5: '早退',
  6: '请假',
  11: '旷课',
};

/** Labels on the pages about one person, by status. */
export const PERSONAL_LABELS: Readonly<Record<number, string>> = { ...STATUS_LABELS, 1: '正常打卡', 4: '未签' };

/** A row in a list: a punch or leave. */
export type Entry = Pick<Punch, 'attendanceDate' | 'attendanceStatus'> & Partial<Punch>;

/** Converts leave to an entry on its first day. */
export function leaveEntry(leave: Leave): Leave & Entry {
  const { startTime: start, endTime: end } = leave;
  const formatted = (seconds: number, format: string) => (seconds ? ionDateFormate(mToMs(seconds), format) : '');
  const day = formatted(start, 'yyyy-MM-dd');
  const until = formatted(end, day === formatted(end, 'yyyy-MM-dd') ? 'HH:mm' : 'MM/dd HH:mm');
  return {
    ...leave,
    attendanceDate: day,
    attendanceTime: `${formatted(start, 'HH:mm')} - ${until}`,
    attendanceStatus: STATUS.leave,
  };
}

/** The person tapped on `GroupStatusPage`, for `PunchPersonalPage`. */
export interface TappedPerson {
  domainUserId: string;
  name: string;
  profile: { avatar?: string };
  className: string;
  /** The day of the tapped row, "yyyy-MM-dd". */
  signTime: string;
  orgId: string;
  bindType: GroupType;
}

/** A class or a department. */
export interface Group {
  id: string;
  /** Such as "三年级1班". */
  label: string;
  /** Number of members. Missing or 0 if unknown. */
  count?: number;
  /** Needed to unfollow the group. If `follow` returned no id, `followId` is missing until the groups load again. */
  followId?: string;
}

export interface Groups {
  followed: readonly Group[];
  others: readonly Group[];
}

interface FollowData {
  list?: { id: string; name?: string; grade?: { name?: string } }[];
  followList?: { id: string; bindId: string }[];
  /** Number of members by group id. */
  count?: Record<string, number>;
}

/** A day ("yyyy-MM-dd") or a month ("yyyy-MM") of a group. */
export interface GroupPeriod {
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

  follow({ type }: GroupKind, userId: string, { id }: Group): Promise<Reply<{ id?: string } | null>> {
    const body = { userId, bindId: id, bindType: type };
    return this.api.businessPost('/v1/appapi/attendancefollow', body, 'attendance_url');
  }

  unfollow(followId: string): Promise<Reply<unknown>> {
    return this.api.businessDelete(`/v1/appapi/attendancefollow/${pathSegment(followId)}`, 'attendance_url');
  }

  /** Returns the number of entries with each status. */
  async counts(kind: GroupKind, groupPeriod: GroupPeriod): Promise<Reply<Record<number, number>>> {
    const path = `attendancerecord/get${kind.path}AttendanceRecord`;
    const reply = await this.get<Counts | null>(path, query(kind, groupPeriod));
    if (!reply.ok) return reply;
    const counts = Object.entries(COUNT_NAMES).map(([status, name]) => [status, reply.data?.[name] || 0]);
    return { ok: true, data: Object.fromEntries(counts) };
  }

  async entries(kind: GroupKind, groupPeriod: GroupPeriod, state: string): Promise<Reply<Entry[]>> {
    const params = { ...query(kind, groupPeriod), state };
    const ask = <T>(list: string) =>
      this.get<{ attendanceRecordList?: T[] } | null>(`attendancerecord/${list}`, params);
    if (state === `${STATUS.leave}`) {
      const reply = await ask<Leave>(`get${kind.path}VacateRecord`);
      return reply.ok ? { ok: true, data: (reply.data?.attendanceRecordList ?? []).map(leaveEntry) } : reply;
    }
    const reply = await ask<Punch>(`find${kind.path}AttendanceRecordByState`);
    return reply.ok ? { ok: true, data: reply.data?.attendanceRecordList ?? [] } : reply;
  }

  async get<T>(path: string, params: object): Promise<Reply<T>> {
    const reply = await this.api.businessGet<T>(`/v1/appapi/${path}`, params, 'attendance_url');
    if (reply.ok) return { ok: true, data: withNumbers(reply.data, NUMBERS) };
    // The service's messages for refusals aren't written for users.
    return reply.refused ? { ...reply, message: refusalText(reply.status) } : reply;
  }
}

function query({ type }: GroupKind, { period, orgId }: GroupPeriod) {
  return { [period.length > 7 ? 'dayTimeParameter' : 'monthTimeParameter']: period, orgId, bindType: type };
}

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
