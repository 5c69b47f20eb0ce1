import { looseRecord } from '../../core/texts/loose';
import { ionDateFormate } from '../../core/texts/times';

/* What a patrol plan and its tasks are, as the patrol service sends them, and how they are told. */

/** What is patrolled: areas, devices, or the indicators of a risk assessment. */
export type PatrolKind = 'AREA' | 'SECURITY' | 'DEVICE';
export type PatrolCycle = 'DAY' | 'WEEK' | 'MONTH' | 'SPECIAL';

/** When within a task's days somebody shall patrol; the text that a plan and its tasks carry. */
export interface PatrolTimeStr {
  /** "HH:mm", each day. */
  startTime?: string;
  endTime?: string;
  /** Days of a weekly plan: each label between two blanks. */
  weekday?: string;
  /** The day on which a weekly plan reminds its members, 1 for Monday; null for none. */
  pushWeek?: number | null;
  monthTime?: { type: 'DAY' | 'WEEKDAY' | 'WEEK'; time: string };
  /** The days of a special plan, "yyyy/MM/dd", joined by ",". */
  time?: string;
}

export interface IndicatorName {
  securityPointId: string;
  securityPointName: string;
}

export interface PatrolTask {
  id: string;
  name: string;
  patrolType: PatrolKind;
  type: PatrolCycle;
  /** Whether it is still open to answers. */
  state: 'NEW' | 'CHECKED';
  startDate: number;
  endDate: number;
  /** A `PatrolTimeStr`, to be read with `looseRecord`. */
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
  patrolOverviewId?: string;
}

export interface PatrolMember {
  userId: string;
  type: 'LEADER' | 'MEMBER';
  user?: { name?: string };
}

/** What was found, or remarked about something in order; to be read with `looseRecord`. */
export interface FindingText {
  description?: string;
  images?: string;
  audio?: string;
  audioLength?: string;
}

/** Something in an area that is checked by itself. */
export interface PatrolAreaItem {
  id: string;
  name: string;
  passed: boolean;
  dangerText?: unknown;
}

export interface PatrolAreaEntry extends PatrolAreaItem {
  areaId: string;
  /** Without any, the area is answered as a whole. */
  items?: PatrolAreaItem[];
}

/** A second-level indicator; `detail` holds its `RiskCheckItem`s, to be read with `looseList`. */
export interface RiskIndicatorRow extends IndicatorName {
  id: string;
  securityPointChildId: string;
  securityPointChildName: string;
  detail?: unknown;
}

export interface RiskCheckItem {
  id: string;
  name: string;
  accident?: string;
  level?: string;
  measure?: string;
  /** At most, and as given. */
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
  /** The device itself. */
  itemId: string;
  code: string;
  passed: boolean;
  repairText?: unknown;
}

/** A released plan, from which the service makes the tasks. */
export interface PatrolPlan {
  id: string;
  name: string;
  type: PatrolCycle;
  patrolType: PatrolKind;
  patrolSecurity?: IndicatorName[];
  startDate: number;
  endDate: number;
  /** Its tasks that are done, and those still open. */
  checked: number;
  unchecked: number;
  creator?: { name?: string };
  updateBy?: string;
}

/** On which days and at which times of a task somebody shall patrol; empty when nothing is said about it. */
export function transText(timeStr: unknown, type: PatrolCycle): string {
  const time = looseRecord<PatrolTimeStr>(timeStr);
  if (!Object.keys(time).length) return '';
  const days = { WEEK: time.weekday, MONTH: time.monthTime?.time, DAY: '', SPECIAL: '' }[type] ?? '';
  const hours = [time.startTime, time.endTime].filter(Boolean).join(' - ');
  return `${days}${hours && ` (${hours})`}`.trim() || '无';
}

export const dayText = (time: number) => ionDateFormate(time, 'yyyy/MM/dd');

/** The day, week or month of a task; of a special one all days of its plan. */
export function taskTime({ type, startDate, endDate, timeStr }: PatrolTask): string {
  if (type === 'WEEK') return `${dayText(startDate)} - ${dayText(endDate)}`;
  if (type === 'MONTH') return ionDateFormate(endDate, 'MM月');
  return type === 'SPECIAL' ? (looseRecord<PatrolTimeStr>(timeStr).time ?? '') : dayText(endDate);
}

/** The first-level indicators, each once. */
export function formartPatrolName(indicators: readonly IndicatorName[] = []): string {
  return [...new Map(indicators.map((each) => [each.securityPointId, each.securityPointName])).values()].join();
}
