/*
 * Checks which message the visitor's form gives first for a set of entries. Each case changes a
 * few values of a complete visitor, puts them into a `Draft` and lets it check the fields in their
 * order. The clock is fixed, because the visiting time is judged against the present.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Draft } from '../../components/fields/draft';
import { visitorFields } from './visitor-fields';

const VISITOR = {
  name: '方静',
  sex: '女',
  mobile: '13800000010',
  idCard: '33070219880612452x',
  followNumber: 100,
  reason: '送伞',
};
/** Date pickers store local times as if they were UTC. */
const at = (time: string) => `2027-03-02T${time}:00.000Z`;

function problemOf(visitor: object, time = at('10:05')): string | undefined {
  const fields = visitorFields('own');
  // The record's own `orderTime` must not count: with an empty `time` nothing is set, and the form
  // has to ask for one.
  const draft = new Draft(() => ({ record: { ...VISITOR, orderTime: 1, ...visitor } }));
  const when = fields.find(({ key }) => key === 'orderTime')!;
  if (time) draft.of<unknown>(when).set(time);
  return draft.checkInOrder(fields);
}

beforeEach(() => void vi.useFakeTimers({ now: new Date('2027-03-02T10:00:30+08:00') }));
afterEach(() => void vi.useRealTimers());

test.each([
  [{}, undefined],
  [{ name: '', mobile: '' }, '请输入您的姓名'],
  [{ name: '方' }, '姓名最少两个字'],
  [{ mobile: '12800000010' }, '您的手机号码有误'],
  [{ idCard: '330702198813124526' }, '您的身份证号码有误'],
  [{ idCard: '33070219880612452', reason: '' }, '您的身份证号码有误'],
  [{ followNumber: 101 }, '随访人数不能超过100'],
  [{ followNumber: '', licensePlate: '' }, undefined],
  [{ reason: '' }, '请输入来访事由'],
])('a visitor with %j gets the message %s', (visitor, problem) => expect(problemOf(visitor)).toBe(problem));

test('a repeated order needs a new time, at least four minutes ahead', () => {
  const late = '到访时间有误，最早预约5分钟后到访';
  expect(problemOf({}, '')).toBe('请选择到访时间');
  expect(problemOf({}, at('10:04'))).toBe(late);
  // At 10:00:30, 10:04 was only 210 seconds away. From 10:00:00 it is exactly 240, which is just
  // enough.
  vi.setSystemTime(new Date('2027-03-02T10:00:00+08:00'));
  expect(problemOf({}, at('10:04'))).toBeUndefined();
  expect(problemOf({}, at('10:03'))).toBe(late);
});
