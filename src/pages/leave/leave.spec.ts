/*
 * Checks the order and naming of a leave's steps, and which RETURN steps count as a withdrawal by
 * the applicant. Both tests build their input with `detail`, where `mother` is the applicant and
 * the only entry in `userList`.
 */
import { isWithdrawn, stepsOf } from './leave';
import type { LeaveDetail, LeaveStep } from './leave.service';

const detail = (...processList: LeaveStep[]): LeaveDetail => ({
  vacateInfo: { id: '1', state: 'RETURN', createBy: 'mother' },
  processList,
  userList: [{ id: 'mother', name: '方静怡' }],
  owner: [{ name: '林晓燕' }],
});

it('steps come oldest first; a RETURN step names the person who took it, and any other step the approver', () => {
  const steps = stepsOf(
    detail(
      { state: 'RETURN', createBy: 'gone', createTime: 9 },
      { state: 'CREATED', createBy: 'mother', createTime: 5 },
      { state: 'RETURN', createBy: 'mother', createTime: 5 },
      { state: 'CREATED', createBy: 'mother', createTime: 1 },
    ),
  );
  // `gone` isn't in `userList`, so that step gets the placeholder name. The two steps at time 5
  // are expected in their input order.
  expect(steps.map(({ name, createTime }) => `${createTime} ${name}`)).toEqual([
    '1 林晓燕',
    '5 林晓燕',
    '5 方静怡',
    '9 用户不存在',
  ]);
});

it('a leave is withdrawn if the applicant took its latest RETURN step', () => {
  const byTeacher: LeaveStep = { state: 'RETURN', createBy: 'teacher', createTime: 7 };
  const byMother = (createTime: number): LeaveStep => ({ state: 'RETURN', createBy: 'mother', createTime });
  expect(isWithdrawn(detail(byTeacher, byMother(3)))).toBe(false);
  expect(isWithdrawn(detail(byMother(8), byTeacher))).toBe(true);
  // Without a RETURN step there is nobody to compare with the applicant.
  expect(isWithdrawn(detail())).toBe(false);
});
