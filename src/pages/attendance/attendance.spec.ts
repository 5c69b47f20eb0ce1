/*
 * Checks how leave becomes a list entry and how groups are split by the follow list.
 */
import { expect, it } from 'vitest';
import { groupsOf, leaveEntry } from './attendance.service';

it.each([
  ['2024-03-05T08:00', '2024-03-05T17:30', '2024-03-05', '08:00 - 17:30'],
  ['2024-03-01T07:30', '2024-03-04T12:00', '2024-03-01', '07:30 - 03/04 12:00'],
])('leave from %s to %s is listed on %s with the time "%s"', (start, end, attendanceDate, attendanceTime) => {
  // A date and time without an offset is read as local time. Dividing by 1000 turns milliseconds
  // into the epoch seconds of `Leave`.
  const seconds = (time: string) => new Date(time).getTime() / 1000;
  const entry = leaveEntry({ startTime: seconds(start), endTime: seconds(end) });
  expect(entry).toMatchObject({ attendanceDate, attendanceTime });
});

it('groups get their follow ids and member counts, even if ids are numbers', () => {
  const list = [
    { id: 1 as never, name: '1班', grade: { name: '三年级' } },
    { id: '2', name: '安全办公室' },
    { id: '3', name: '总务处' },
  ];
  // No group has the id '9', so that follow must drop out. Placing '2' before '1' shows that
  // followed groups keep the order of this list.
  const followList = ['2', '9', '1'].map((bindId) => ({ id: `follow-${bindId}`, bindId }));
  const groups = groupsOf({ list, followList, count: { 1: 41, 3: 7 } });
  expect(groups.followed).toEqual([
    { id: '2', label: '安全办公室', count: undefined, followId: 'follow-2' },
    { id: 1, label: '三年级1班', count: 41, followId: 'follow-1' },
  ]);
  expect(groups.others).toEqual([{ id: '3', label: '总务处', count: 7 }]);
});
