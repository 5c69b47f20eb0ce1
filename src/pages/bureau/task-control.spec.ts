import { getTaskControl } from './task-control';

it.each([
  // Before the inspection starts, the tables are read-only, even if the school has already joined.
  [
    ['PUBLISH', 'JOIN', 'NEW'],
    ['查看表格', 0, '查看', false, false],
  ],
  // The button to join is offered even after the end of the inspection.
  [
    ['END', 'WAIT'],
    ['开始检查', 1, '查看', false, false],
  ],
  [
    ['START', 'JOIN', 'REPORTED', 'REPORTED'],
    ['进入填报', 2, '编辑', true, true],
  ],
  [
    ['START', 'JOIN', 'FALLBACK'],
    ['进入填报', 2, '查看', false, false],
  ],
  [
    ['START', 'RETURN', 'FALLBACK', 'REPORTED'],
    ['修改填报', 2, '编辑', true, false],
  ],
  [
    ['START', 'RETURN', 'REPORTED', 'FALLBACK'],
    ['修改填报', 2, '查看', false, true],
  ],
  [
    ['START', 'RETURN', 'NEW', 'NEW'],
    ['修改填报', 2, '查看', false, true],
  ],
  [
    ['START', 'join'],
    ['查看表格', 0, '查看', false, false],
  ],
  [[], ['查看表格', 0, '查看', false, false]],
])('the states %j allow %j', (states, allowed) => {
  expect(Object.values(getTaskControl(...states))).toEqual(allowed);
});
