/*
 * Describes a new roll-call and the correction of a stored one. Both send to the same path and
 * differ in how `begin` gets to the form: through 新增, or through today's entry and 修改.
 */
import { expect } from '../app.ts';
import type { Submissions } from '../submission.ts';
import { today } from '../steps.ts';

const PATH = '/v1/appapi/studentcheck';

export const ROLL_CALLS: Submissions = {
  'a roll-call is submitted': {
    person: 'teacher',
    async begin(phone) {
      await phone.open('StudentCheckListPage');
      await phone.tap('新增');
      await phone.tap('杨欣怡 旷课');
    },
    send: (phone) => phone.tap('提交'),
    path: PATH,
    message: '操作成功',
    expectResult: ({ front }) => expect(front.getByRole('button', { name: today() })).toContainText('旷课1人'),
  },
  'a roll-call is corrected': {
    person: 'principal',
    async begin(phone) {
      const { front } = phone;
      await phone.open('StudentCheckListPage');
      await front.getByRole('tab', { name: '一年级2班' }).tap();
      await phone.tap(today());
      await phone.tap('修改');
      await front.getByRole('button', { name: '旷课' }).last().tap();
    },
    send: (phone) => phone.tap('提交'),
    path: PATH,
    message: '操作成功',
    // `exact` keeps out longer texts such as 旷课1人.
    expectResult: ({ front }) => expect(front.getByText('旷课', { exact: true })).toBeVisible(),
  },
};
