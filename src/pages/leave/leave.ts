import { sameId } from '../../core/texts/texts';
import { oldestFirst } from '../../core/texts/times';
import type { Leave, LeaveDetail, LeaveState } from './leave.service';

export const STATES: Partial<Record<LeaveState, readonly [label: string, colour: string]>> = {
  CREATED: ['待审批', 'orange'],
  PASSED: ['审批同意', 'green'],
  REFUSED: ['审批拒绝', 'red'],
  RETURN: ['已撤销', 'grey'],
};

export const CATEGORIES = { sickLeave: '病假', absenceLeave: '事假' };

export const isSick = ({ vacateCategory }: Leave): boolean => vacateCategory === 'sickLeave';
export const categoryOf = (leave: Leave): string => (isSick(leave) ? CATEGORIES.sickLeave : CATEGORIES.absenceLeave);

export interface NamedStep {
  name: string;
  state: LeaveState;
  /** Epoch seconds. */
  createTime?: number;
  photo?: string;
}

/**
 * Returns the steps, oldest first. A RETURN step has the name of the person who took it, any other step the approver's
 * name.
 */
export function stepsOf({ processList = [], userList = [], owner = [] }: LeaveDetail): NamedStep[] {
  return processList.toSorted(oldestFirst).map(({ createBy, ...step }) => {
    const person = userList.find(({ id }) => sameId(id, createBy))?.name ?? '用户不存在';
    return { ...step, name: step.state === 'RETURN' ? person : (owner[0]?.name ?? '') };
  });
}

/** Whether the applicant took the latest RETURN step. */
export function isWithdrawn({ vacateInfo, processList = [] }: LeaveDetail): boolean {
  const returns = processList.filter(({ state }) => state === 'RETURN');
  const last = returns.toSorted(oldestFirst).at(-1);
  return sameId(last?.createBy, vacateInfo.createBy);
}
