import { strUrlToList } from '../../core/texts/texts';

/** A step in the handling of a report. Persons are member ids joined by ",". Times are in epoch seconds. */
export interface ProcessStep {
  reportId: string;
  processState?: 'ASSIGN' | Outcome;
  /** The state of the report after the step. */
  recordState: string;
  description?: string;
  defuseId?: string;
  helperId?: string;
  policeId?: string;
  defuseEndTime?: number;
  images?: string;
  createTime?: number;
}

/** A person who is named in the steps of a report. */
export interface Staff {
  id: string | number;
  name: string;
  phone?: string;
  mobile?: string;
}

/** Saving replaces the whole stored report, so the request must also contain the fields that aren't listed here. */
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
  /** The member id of the reporter. */
  createBy?: string;
  /** The name of the reporter. */
  updateBy?: string;
  createTime: number;
  /** Whether a dispatcher has opened the report. */
  checkView?: boolean;
  /** The last step. */
  proccess?: ProcessStep;
  isLike?: boolean;
  likeCount?: number;
}

/** The results that a handler can choose, with the report's next state. */
export const OUTCOMES = { DEFUSE: 'COMPLETED', UNDEFUSE: 'PROCESSING', RETURN: 'CREATED' } as const;
export type Outcome = keyof typeof OUTCOMES;

const STAGE_OF_STATE: Record<string, number> = { CREATED: 1, ASSIGNED: 2, PROCESSING: 2, COMPLETED: 3 };
export const stageOf = ({ state }: BullyingReport): number => STAGE_OF_STATE[state] ?? 0;

/** The parts of a report that a user must have seen before taking the next step. */
export function essentialsOf({ id, state, description, images, voidUrl, regionId, proccess }: BullyingReport) {
  return { id, state, description, images, voidUrl, regionId, proccess };
}

type Label = readonly [text: string, colour: string];
const STATES: Record<string, Label> = {
  CREATED: ['待分派', 'orange'],
  ASSIGNED: ['待化解', ''],
  PROCESSING: ['待化解', ''],
  COMPLETED: ['已化解', 'green'],
  CANCELED: ['已撤销', 'grey'],
};

/** Reporters only see whether an open report was viewed or returned. */
export function stateLabelOf(report: BullyingReport, forHandler: boolean): Label {
  const { state, checkView } = report;
  const label = STATES[state] ?? ['', ''];
  if (forHandler || ['COMPLETED', 'CANCELED'].includes(state)) return label;
  if (isReturned(report)) return ['退回', 'orange'];
  return checkView ? ['已查看', ''] : ['未查看', 'orange'];
}

/** Whether a handler has sent the report back to the dispatchers. */
export function isReturned({ state, proccess }: BullyingReport): boolean {
  return state === 'CREATED' && proccess?.processState === 'RETURN';
}

export function isInCharge({ proccess }: BullyingReport, member = ''): boolean {
  return strUrlToList(proccess?.defuseId).includes(member);
}
