import { parseRecord } from '../../core/texts/loose';
import { ionDateFormate } from '../../core/texts/times';

/* Plans and tasks as the patrol service sends them, and the texts that pages show for them. */

/** The subject of a patrol: areas, devices, or the indicators of a risk assessment (`SECURITY`). */
export type PatrolKind = 'AREA' | 'SECURITY' | 'DEVICE';
export type PatrolCycle = 'DAY' | 'WEEK' | 'MONTH' | 'SPECIAL';

/** The schedule of a plan. Tasks contain it as JSON text (`timeStr`). */
export interface PatrolTimeStr {
  /** "HH:mm" */
  startTime?: string;
  endTime?: string;
  /** The weekdays of a weekly plan, such as " 周一  周四 ". */
  weekday?: string;
  /** The weekday of the reminder: 1 is Monday, null means no reminder. */
  pushWeek?: number | null;
  monthTime?: { type: 'DAY' | 'WEEKDAY' | 'WEEK'; time: string };
  /** The days of a special plan as "yyyy/MM/dd", joined by ",". */
  time?: string;
}

/** A first-level indicator. */
export interface IndicatorName {
  securityPointId: string;
  securityPointName: string;
}

export interface PatrolTask {
  id: string;
  name: string;
  patrolType: PatrolKind;
  type: PatrolCycle;
  /** `NEW` while the task is open, then `CHECKED`. */
  state: 'NEW' | 'CHECKED';
  startDate: number;
  endDate: number;
  /** A `PatrolTimeStr` as JSON text. */
  timeStr?: string;
  device?: PatrolDeviceEntry[];
  deviceCount?: number;
  other?: string;
  suggestion?: string;
  remark?: string;
  area?: { id?: string; name: string }[];
  patrolSecurity?: IndicatorName[];
  school?: { name?: string };
  domain: string;
  /** The id of the plan. */
  patrolOverviewId?: string;
}

export interface PatrolMember {
  userId: string;
  type: 'LEADER' | 'MEMBER';
  user?: { name?: string };
}

/** The content of `dangerText` or `repairText`: the problem that was found or, if `passed` is true, a remark. */
export interface FindingText {
  description?: string;
  images?: string;
  audio?: string;
  audioLength?: string;
}

export interface PatrolAreaItem {
  id: string;
  name: string;
  passed: boolean;
  dangerText?: unknown;
}

export interface PatrolAreaEntry extends PatrolAreaItem {
  areaId: string;
  /** An area without items gets a single answer. */
  items?: PatrolAreaItem[];
}

/** A second-level indicator. */
export interface RiskIndicatorRow extends IndicatorName {
  id: string;
  securityPointChildId: string;
  securityPointChildName: string;
  /** A list of `RiskCheckItem`s as JSON text. */
  detail?: unknown;
}

export interface RiskCheckItem {
  id: string;
  name: string;
  accident?: string;
  level?: string;
  measure?: string;
  /** The full score. `point` is the score that was given. */
  score: number;
  point?: number | string;
  description?: string;
  images?: unknown;
  audio?: string;
  audioLength?: string;
  areaId?: unknown;
}

/** One kind of device in one area. */
export interface PatrolDeviceEntry {
  id: string;
  name: string;
  areaId: string;
  areaName: string;
  groupName: string;
}

export interface PatrolDeviceItem {
  id: string;
  patrolDeviceId: string;
  /** The id of the single device. `id` is only valid within the task. */
  itemId: string;
  code: string;
  passed: boolean;
  repairText?: unknown;
}

/** A released plan, from which the service creates the tasks. */
export interface PatrolPlan {
  id: string;
  name: string;
  type: PatrolCycle;
  patrolType: PatrolKind;
  patrolSecurity?: IndicatorName[];
  startDate: number;
  endDate: number;
  /** The number of done tasks. */
  checked: number;
  /** The number of open tasks. */
  unchecked: number;
  creator?: { name?: string };
  updateBy?: string;
}

/**
 * Returns the hours of a schedule and, for weekly and monthly plans, also the days. Returns "无" if it has only other
 * fields, and "" if it is empty, missing or unreadable.
 */
export function transText(timeStr: unknown, type: PatrolCycle): string {
  const time = parseRecord<PatrolTimeStr>(timeStr);
  if (!Object.keys(time).length) return '';
  const days = { WEEK: time.weekday, MONTH: time.monthTime?.time, DAY: '', SPECIAL: '' }[type] ?? '';
  const hours = [time.startTime, time.endTime].filter(Boolean).join(' - ');
  return `${days}${hours && ` (${hours})`}`.trim() || '无';
}

export const dayText = (time: number) => ionDateFormate(time, 'yyyy/MM/dd');

/** Returns the day, week or month of a task, or all days of a special plan. */
export function taskTime({ type, startDate, endDate, timeStr }: PatrolTask): string {
  if (type === 'WEEK') return `${dayText(startDate)} - ${dayText(endDate)}`;
  if (type === 'MONTH') return ionDateFormate(endDate, 'MM月');
  return type === 'SPECIAL' ? (parseRecord<PatrolTimeStr>(timeStr).time ?? '') : dayText(endDate);
}

/** Returns the names of the first-level indicators without duplicates. */
export function formartPatrolName(indicators: readonly IndicatorName[] = []): string {
  return [...new Map(indicators.map((each) => [each.securityPointId, each.securityPointName])).values()].join();
}
