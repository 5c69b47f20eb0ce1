/*
 * Calls a roll for one class and corrects that of another, both for today and through the same
 * request path. The first is checked in the list, the second on the page that shows the roll.
 */
import { expect } from '../app.ts';
import type { Roads } from '../road.ts';

const PATH = '/v1/appapi/studentcheck';

export const ROLL_CALLS: Roads = {
  'a roll is called': {
    person: 'teacher',
    async begin(phone) {
      await phone.open('StudentCheckListPage');
      await phone.front.getByRole('button', { name: '新增' }).tap();
      await phone.front.getByRole('button', { name: '杨欣怡 旷课' }).tap();
    },
    send: ({ front }) => front.getByRole('button', { name: '提交' }).tap(),
    path: PATH,
    said: '操作成功',
    // The Swedish format gives year, month and day joined by hyphens, which is how the list names
    // its days. The count must be one absence.
    truth: ({ front }) =>
      expect(front.getByRole('button', { name: new Date().toLocaleDateString('sv') })).toContainText('旷课1人'),
  },
  'a roll is corrected': {
    person: 'principal',
    async begin(phone) {
      const { front } = phone;
      await phone.open('StudentCheckListPage');
      await front.getByRole('tab', { name: '一年级2班' }).tap();
      await front.getByRole('button', { name: new Date().toLocaleDateString('sv') }).tap();
      await front.getByRole('button', { name: '修改' }).tap();
      // Several buttons have this name, and the last one is tapped.
      await front.getByRole('button', { name: '旷课' }).last().tap();
    },
    send: ({ front }) => front.getByRole('button', { name: '提交' }).tap(),
    path: PATH,
    said: '操作成功',
    truth: ({ front }) => expect(front.getByText('旷课', { exact: true })).toBeVisible(),
  },
};
