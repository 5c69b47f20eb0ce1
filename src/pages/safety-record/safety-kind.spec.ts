/*
 * Tests the fields of the safety forms through a `Draft`, the way a form uses them: it starts from
 * a stored record or from nothing, checks the fields and builds the body to send. The cases
 * separate new records, which get defaults and strict checks, from stored ones, whose older values
 * must survive saving.
 */
import { signal } from '@angular/core';
import { expect, test } from 'vitest';
import { Draft } from '../../components/fields/draft';
import type { Option } from '../../components/fields/field';
import type { Loaded } from '../../components/page/loaded';
import { kindOf } from './kinds';
import { FILES, fieldsOf } from './safety-kind';

/**
 * Has only `data`, hence the cast. Its single id, '1', is the default that a later test expects.
 */
const types = { data: signal([{ id: '1', name: '日常检查' }]) } as unknown as Loaded<Option[]>;
const file = (id: number, name: string) => ({ id, fileName: name, fileUrl: `http://store/${name}` });
const COMMON = { topicId: '7,1', startTime: 1_798_763_430, endTime: 1_798_763_430 };

// The type 99 isn't among the offered types, and the second case has no `site`; both must still
// pass the checks and keep their values.
test.each([
  ['work', { workTypeId: '99', site: '东门', theme: '巡逻', concerned: '李', record: '无异常' }],
  ['work', { workTypeId: 99, theme: '巡逻', concerned: '李', record: '无异常' }],
  [
    'training',
    {
      site: '操场',
      sponsor: '消防队',
      objects: '教师',
      number: '约七十',
      duration: 1.5,
      content: '灭火',
      assess: '好',
    },
  ],
] as const)('saving a %s record keeps its values, names the new attachment and puts documents last', (name, own) => {
  // The document comes first here and must come last in the body. The body also lacks `domain`,
  // `id` and `topicName`, and `share` turns from true into 1.
  const fileList = [{ ...file(5, '说明.pdf'), domain: 'primary' }, file(6, '现场.JPG')];
  const record = { ...COMMON, ...own, id: 3, topicName: '用水、用电、消防', share: true, fileList };
  const draft = new Draft(() => ({ record }));
  const fields = fieldsOf(kindOf(name), types);
  expect(draft.checkInOrder(fields)).toBeUndefined();
  // The new file is third in this list, which gives the name "附件3", although it ends up second in
  // the body.
  draft.of(FILES).update((files) => [...files, { id: '', fileName: '', fileUrl: 'http://store/a.mp4' }]);
  expect(draft.body(fields)).toEqual({
    ...COMMON,
    ...own,
    share: 1,
    fileList: [
      file(6, '现场.JPG'),
      { id: '', fileName: '附件3.mp4', fileUrl: 'http://store/a.mp4' },
      file(5, '说明.pdf'),
    ],
  });
});

test('the number of people in a new training must consist of digits', () => {
  const count = fieldsOf(kindOf('training'), types).filter(({ key }) => key === 'number');
  const draft = new Draft();
  // Sets the value, then returns the result of the check. All inputs go through the same draft.
  const check = (typed: string) => (draft.of<string>(count[0] as never).set(typed), draft.check(count));
  // Full-width digits are refused like "1.5". A stored "约七十" passes in the test above, so the rule
  // spares existing values.
  expect(['', '1.5', '６８', '68'].map(check)).toEqual([
    '请输入培训人数',
    ...Array<string>(2).fill('培训人数必须是数字'),
    undefined,
  ]);
});

test('only a new work record gets a type by default', () => {
  const type = fieldsOf(kindOf('work'), types).filter(({ key }) => key === 'workTypeId');
  expect(new Draft().body(type)).toEqual({ workTypeId: '1' });
  // A stored record without a type must prompt the user instead of silently getting the first
  // type.
  expect(new Draft(() => ({ record: { workTypeId: null } })).check(type)).toBe('请选择工作分类');
});

// Zero as a number, zero as text and a text that isn't a time all count as no start time.
test.each([0, '0', '不详'])('a stored record with the start time %j needs another start time', (startTime) => {
  const start = fieldsOf(kindOf('work'), types).filter(({ key }) => key === 'startTime');
  expect(new Draft(() => ({ record: { startTime } })).check(start)).toBe('请选择开始时间');
});
