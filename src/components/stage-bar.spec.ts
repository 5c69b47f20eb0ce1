/*
 * Checks when `stageInSight` moves along with a record and when it stays on the stage already
 * shown.
 */
import { signal } from '@angular/core';
import { stageInSight } from './stage-bar.component';

test.each([
  ['of somebody else follows a step', false, true, 2],
  ['follows a step that the user can only watch', true, false, 2],
  ['doesn’t put the next form of the user under a finger that was busy with the last', true, true, 1],
])('the stage in sight %s', (_, acted, acts, shown) => {
  const [reached, mayAct] = [signal(0), signal(acted)];
  const stage = stageInSight(reached, mayAct);
  expect(stage()).toBe(0);
  reached.set(1);
  // This read matters: the signal is computed lazily, and the next computation compares against
  // stage 1 and the `mayAct` value seen here.
  expect(stage()).toBe(1);
  reached.set(2);
  mayAct.set(acts);
  expect(stage()).toBe(shown);
});
