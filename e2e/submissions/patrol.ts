/*
 * Describes how a dispatcher releases a patrol plan and how a guard submits a patrol. Both entries
 * end on a list: a released plan has to appear there once, and a finished patrol has to be gone
 * from it.
 */
import { expect } from '../app.ts';
import type { Submissions } from '../submission.ts';
import { choosePeople, pickToday } from '../steps.ts';

export const PATROLS: Submissions = {
  'a patrol plan is released': {
    person: 'dispatcher',
    async begin(phone) {
      const { front } = phone;
      // The task list is opened first, so that it lies under the form and can show the new plan
      // afterwards.
      await phone.open('PatrolTaskPage', { type: 'day' });
      await phone.open('PatrolReleasePage', { area: { id: 'primary-area-32', name: '配电房' } });
      await front.getByLabel('任务名称').fill('夜间巡查');
      await phone.tap(/^配电房/);
      await choosePeople(phone, /^选择人员$/, '赵铁山');
      await pickToday(phone);
    },
    send: (phone) => phone.tap(/^提交$/),
    path: '/v1/patrolOverview/createOverview',
    message: '上次可能已经提交成功，确定再次提交？',
    asksBeforeResending: true,
    expectResult: ({ front }) => expect(front.getByRole('button', { name: '夜间巡查' })).toHaveCount(1),
  },
  'a patrol is submitted': {
    person: 'guard',
    async begin(phone) {
      const { front } = phone;
      await phone.open('PatrolTodoPage');
      await phone.tap('每日校园巡查');
      await front.getByRole('switch', { name: '值班值守通过' }).first().tap();
      await front.getByRole('textbox', { name: '隐患描述' }).fill('岗亭没有人');
      await phone.tap('巡查结果');
      await front.getByRole('textbox', { name: '巡查建议' }).fill('加一个人');
    },
    send: (phone) => phone.tap('确认提交'),
    path: '/v1/patrol/patrol-1-2-1/check',
    message: '巡查完成',
    async expectResult(phone) {
      const { front, page } = phone;
      const confirm = page.getByRole('button', { name: '确认', exact: true });
      // `isVisible` doesn't wait: either the dialog is open at this moment or the other branch
      // applies.
      if (await confirm.isVisible()) await confirm.tap();
      else {
        // The journey has left the form instead of sending it again.
        await expect(front.getByText('已巡查')).toBeVisible();
        await phone.device('back');
      }
      await phone.expectPage('PatrolTodoPage', {});
      // Checked only after the page is known to be the list, because a count of 0 would also hold
      // on another page.
      await expect(front.getByRole('button', { name: '每日校园巡查' })).toHaveCount(0);
    },
  },
};
