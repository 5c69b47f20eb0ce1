import { dayText, midnight, periodOf, schoolDays, type Period } from './calendar.ts';
import type { Absence, Member, World } from './school.ts';

/*
 * Punches are the times at which people arrive at school and leave. They aren't stored, but calculated from the member
 * id and the day, so that all counts and lists agree.
 */

/** A time of the day at which people have to arrive or leave. */
export interface PunchPoint {
  id: string;
  name: string;
  time: string;
  /** 1 is the first point of the day. People arrive at odd points and leave at even ones. */
  sort: number;
}

export interface PunchRule {
  id: string;
  name: string;
  userType: 'STUDENT' | 'STAFF';
  points: readonly PunchPoint[];
}

export const PUPILS_RULE: PunchRule = {
  id: 'rule-pupils',
  name: '学生到离校考勤',
  userType: 'STUDENT',
  points: [
    { id: 'pupils-come', name: '上午到校', time: '08:00', sort: 1 },
    { id: 'pupils-leave', name: '下午离校', time: '16:30', sort: 2 },
  ],
};
export const STAFF_RULE: PunchRule = {
  id: 'rule-staff',
  name: '教职工考勤',
  userType: 'STAFF',
  points: [
    { id: 'staff-come', name: '上班', time: '07:50', sort: 1 },
    { id: 'staff-leave', name: '下班', time: '17:00', sort: 2 },
  ],
};

export const STATUS = { normal: 1, late: 2, missing: 4, early: 5, leave: 6, truant: 11 } as const;

export interface Punch {
  /** Member id, day and point. `findPunch` finds the punch by them. */
  id: string;
  member: Member;
  day: string;
  point: PunchPoint;
  status: number;
  /** If the member didn't punch: 30 minutes after the time of the point. */
  time: number;
}

const MINUTE = 60_000;

/** Returns a pseudo-random number that depends only on the text. */
function hashOf(text: string): number {
  let number = 2166136261;
  for (const sign of text) number = Math.imul(number ^ sign.charCodeAt(0), 16777619);
  number = Math.imul(number ^ (number >>> 15), 2246822507);
  return (number ^ (number >>> 13)) >>> 0;
}

export const dueAt = (day: number, { time }: PunchPoint) => {
  const [hours = 0, minutes = 0] = time.split(':').map(Number);
  return midnight(day) + (hours * 60 + minutes) * MINUTE;
};

export function isOnLeave(world: World, { id }: Member, time: number): boolean {
  return world.absences.some(({ memberId, start, end }) => memberId === id && start <= time && time < end);
}

function statusOf(id: string, personAndDay: string, isArrival: boolean): number {
  if (hashOf(personAndDay) % 80 === 0) return STATUS.truant;
  const chance = hashOf(id) % 100;
  if (chance < 5) return isArrival ? STATUS.late : STATUS.early;
  return chance < 8 ? STATUS.missing : STATUS.normal;
}

/** Returns the past punches, including missing ones, the newest first. Members on leave have no punches. */
export function punchesOf(world: World, members: readonly Member[], period: Period): Punch[] {
  const punches = schoolDays(period).flatMap((date) =>
    members.flatMap((member) =>
      (member.userType === 'STUDENT' ? PUPILS_RULE : STAFF_RULE).points.flatMap((point): Punch[] => {
        const due = dueAt(date, point);
        if (isOnLeave(world, member, due)) return [];
        const day = dayText(date);
        const id = `${member.id}.${day}.${point.sort}`;
        const isArrival = point.sort % 2 === 1;
        const status = statusOf(id, `${member.id}.${day}`, isArrival);
        const isBeforeDue = isArrival === (status === STATUS.normal);
        const minutes = hasPunched(status) ? (1 + (hashOf(`${id}.`) % 28)) * (isBeforeDue ? -1 : 1) : 30;
        return [{ id, member, day, point, status, time: due + minutes * MINUTE }];
      }),
    ),
  );
  return punches.filter(({ time }) => time <= Date.now()).sort((a, b) => b.time - a.time);
}

export const hasPunched = (status: number) => status !== STATUS.missing && status !== STATUS.truant;

export function findPunch(world: World, id: string): Punch | undefined {
  const [memberId = '', day = ''] = id.split('.');
  const member = world.member(memberId);
  return member && punchesOf(world, [member], periodOf(day)).find((punch) => punch.id === id);
}

/** Returns the members' leave in a period, the newest first. */
export function leavesOf(world: World, members: readonly Member[], { start, end }: Period): Absence[] {
  const ids = new Set(members.map(({ id }) => id));
  return world.absences
    .filter((leave) => ids.has(leave.memberId) && leave.start < end && leave.end > start)
    .sort((a, b) => b.start - a.start);
}

/** `leaveCount` counts missing punches, not leave. `vacateCount` counts leave. */
export function countsOf(punches: readonly Punch[], leaves: readonly Absence[]) {
  const count = (wanted: number) => punches.filter(({ status }) => status === wanted).length;
  return {
    normalCount: count(STATUS.normal),
    beLateCount: count(STATUS.late),
    leaveCount: count(STATUS.missing),
    leaveEarlyCount: count(STATUS.early),
    truantCount: count(STATUS.truant),
    vacateCount: leaves.length,
  };
}

const personOf = ({ id, name, avatar, userType }: Member) => ({
  [userType === 'STUDENT' ? 'students' : 'staffs']: { userId: id, name, photo: avatar },
});

/** Converts a punch into the format of the service. */
export function punchRecord(world: World, { id, member, day, point, status, time }: Punch) {
  const clock = hasPunched(status) ? new Date(time).toTimeString().slice(0, 5) : '';
  return {
    id,
    attendanceDate: day,
    attendanceTime: clock,
    attendanceType: point.sort,
    attendanceStatus: status,
    attendanceImageUrl: clock && world.photo(`${member.name} ${clock}`),
    createTime: time,
    userType: member.userType.toLowerCase(),
    ...personOf(member),
  };
}

/** Converts leave into the format of the service. */
export function leaveRecord(world: World, { id, memberId, start, end, createTime }: Absence) {
  const member = world.member(memberId);
  return { id, startTime: start / 1000, endTime: end / 1000, createTime, ...(member && personOf(member)) };
}
