/*
 * Checks that `Roll` matches the id '2' of a record with the id 2 of a class list.
 */
import { signal } from '@angular/core';
import { Roll } from './roll';
import type { Pupil } from './roll-call.service';

it('a recorded mark can be removed, even if pupil ids are text in the record and numbers in the class list', () => {
  const pupils = [1, 2].map((id) => ({ id: id as never, name: `学生${id}` }) satisfies Pupil);
  const roll = new Roll(signal(pupils), () => [{ studentId: '2', studentName: '学生2', state: 2 }]);
  expect(roll.missing()).toEqual([{ studentId: 2, studentName: '学生2', state: 2, remark: '' }]);
  // Repeating the recorded reason removes the mark.
  roll.toggleMark(pupils[1]!.id, 2);
  expect(roll.missing()).toEqual([]);
});
