import { strUrlToList } from '../../core/texts/texts';

/** What was done with a report. Persons are member ids joined by ",", times are in seconds. */
export interface ProcessStep {
  reportId: string;
  processState?: 'ASSIGN' | Outcome;
  /** The state of the report after it. */
  recordState: string;
  description?: string;
  defuseId?: string;
  helperId?: string;
  policeId?: string;
  defuseEndTime?: number;
  images?: string;
  createTime?: number;
}

/** Somebody who is named in the steps of a report. */
export interface Staff {
  id: string | number;
  name: string;
  phone?: string;
  mobile?: string;
}

/**
 * A report of bullying as the business platform keeps it, with more fields than the app knows. It takes no single
 * changes: the whole report goes back.
 */
export interface BullyingReport {
  id: string;
  state: string;
  domain: string;
  schoolName?: string;
  description?: string;
  regionId?: string;
  regionName?: string;
  images?: string;
  voidUrl?: string | null;
  voidTime?: string;
  reportSource?: string;
  mobile?: string;
  /** The member who made it, and that member's name. */
  createBy?: string;
  updateBy?: string;
  createTime: number;
  /** A dispatcher has opened it. */
  checkView?: boolean;
  /** The last step. */
  proccess?: ProcessStep;
  isLike?: boolean;
  likeCount?: number;
}

/** What somebody in charge says of a report, and the state that it comes to by that. */
export const OUTCOMES = { DEFUSE: 'COMPLETED', UNDEFUSE: 'PROCESSING', RETURN: 'CREATED' } as const;
export type Outcome = keyof typeof OUTCOMES;

/** How far a report has come: reported, dispatched, settled. */
const REACHED: Record<string, number> = { CREATED: 1, ASSIGNED: 2, PROCESSING: 2, COMPLETED: 3 };
export const reachedBy = ({ state }: BullyingReport): number => REACHED[state] ?? 0;

type Label = readonly [text: string, colour: string];
const STATES: Record<string, Label> = {
  CREATED: ['待分派', 'orange'],
  ASSIGNED: ['待化解', ''],
  PROCESSING: ['待化解', ''],
  COMPLETED: ['已化解', 'green'],
  CANCELED: ['已撤销', 'grey'],
};

/** A state for those who work on reports; who only reports hears whether somebody has looked, or wants to know more. */
export function labelOf(report: BullyingReport, manage: boolean): Label {
  const { state, checkView } = report;
  const label = STATES[state] ?? ['', ''];
  if (manage || ['COMPLETED', 'CANCELED'].includes(state)) return label;
  if (returned(report).length) return ['退回', 'orange'];
  return checkView ? ['已查看', ''] : ['未查看', 'orange'];
}

/** Why a report has come back to those who dispatch. */
export function returned({ state, proccess }: BullyingReport): ProcessStep[] {
  return state === 'CREATED' && proccess?.processState === 'RETURN' ? [proccess] : [];
}

export function inCharge({ proccess }: BullyingReport, member = ''): boolean {
  return strUrlToList(proccess?.defuseId).includes(member);
}
