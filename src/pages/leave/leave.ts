import { sameId } from '../../core/texts/texts';
import { oldestFirst } from '../../core/texts/times';
import type { Leave, LeaveDetail, LeaveState } from './leave.service';

/** What a state is called, and its colour. */
export const STATES: Partial<Record<LeaveState, readonly [label: string, colour: string]>> = {
  CREATED: ['待审批', 'orange'],
  PASSED: ['审批同意', 'green'],
  REFUSED: ['审批拒绝', 'red'],
  RETURN: ['已撤销', 'grey'],
};

export const KINDS = { sickLeave: '病假', absenceLeave: '事假' };

export const isSick = ({ vacateCategory }: Leave): boolean => vacateCategory === 'sickLeave';
export const kindOf = (leave: Leave): string => (isSick(leave) ? KINDS.sickLeave : KINDS.absenceLeave);

export interface NamedStep {
  name: string;
  state: LeaveState;
  /** Epoch seconds. */
  createTime?: number;
  photo?: string;
}

/** The steps from the first to the last. The approver's name stands for the class; who took a request back is named. */
export function stepsOf({ processList = [], userList = [], owner = [] }: LeaveDetail): NamedStep[] {
  return processList.toSorted(oldestFirst).map(({ createBy, ...step }) => {
    const person = userList.find(({ id }) => sameId(id, createBy))?.name ?? '用户不存在';
    return { ...step, name: step.state === 'RETURN' ? person : (owner[0]?.name ?? '') };
  });
}

/** Whether the last one to take the request back was who had made it. */
export function isWithdrawn({ vacateInfo, processList = [] }: LeaveDetail): boolean {
  const returns = processList.filter(({ state }) => state === 'RETURN');
  const last = returns.toSorted(oldestFirst).at(-1);
  return sameId(last?.createBy, vacateInfo.createBy);
}
