/*
 * Reports a danger by hand, with a text and an area, and then looks for that text in the list.
 */
import { expect } from '../app.ts';
import type { Roads } from '../road.ts';
import { pickArea } from '../stages.ts';

export const DANGERS: Roads = {
  'a danger is reported': {
    person: 'teacher',
    async begin(phone) {
      await phone.open('DangerListPage');
      await phone.front.getByRole('button', { name: '手动上报' }).tap();
      await phone.front.getByLabel('隐患文字描述').fill('跑道边的井盖松动');
      await pickArea(phone, '田径场');
    },
    send: ({ front }) => front.getByRole('button', { name: '提交', exact: true }).tap(),
    path: '/v1/danger/create',
    said: '提交成功',
    // Exactly one: none would mean a lost report, two that it was sent twice.
    truth: ({ front }) => expect(front.getByRole('button', { name: '跑道边的井盖松动' })).toHaveCount(1),
  },
};
