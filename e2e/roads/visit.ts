/*
 * Books a visit, invites a guest and grants a visit, each from the list of the person concerned.
 * The first two end with the same check, which returns to the list and reads the state of the
 * visit planned for one fixed day. Granting changes a visit that is already there, so it has a
 * check of its own.
 */
import { expect, type Phone } from '../app.ts';
import type { Road, Roads } from '../road.ts';
import { describeVisitor } from '../stages.ts';

const PLANNED = /2099\/03\/02/;

/** The list shows one visit for that day, and where it stands. */
const listed =
  (list: string, state: string): Road['truth'] =>
  async (phone: Phone) => {
    // What was sent leads on to a page about it.
    if ((await phone.device<{ name: string }>('front')).name !== list) await phone.device('back');
    await phone.expectPage(list, {});
    // Also fails if there are two visits for that day, because the locator must match a single
    // button.
    await expect(phone.front.getByRole('button', { name: PLANNED })).toHaveText(new RegExp(state));
  };

/**
 * The question is looked for in the whole page, not just in the front page that holds the button.
 */
const confirm = async ({ front, page }: Phone, step: string) => {
  await front.getByRole('button', { name: step }).tap();
  await page.getByRole('alertdialog').getByRole('button', { name: '确定' }).tap();
};

export const VISITS: Roads = {
  'a visit is booked': {
    person: 'mother',
    async begin(phone) {
      const { front } = phone;
      await phone.open('AccessManagementPage');
      await front.getByRole('button', { name: '来访预约' }).tap();
      await front.getByPlaceholder('请输入被访者手机号码').fill('13800000002');
      // The name appears once the number has been looked up, so the rest is filled in only after
      // that.
      await expect(front.getByText('林晓燕')).toBeVisible();
      await describeVisitor(phone, '您的', '商量春游安排');
    },
    send: ({ front }) => front.getByRole('button', { name: '提交' }).tap(),
    path: '/v1/app/selfOrder',
    said: '您已预约成功',
    truth: listed('AccessManagementPage', '尚未回复'),
  },

  'a guest is invited': {
    person: 'teacher',
    async begin(phone) {
      const { front } = phone;
      await phone.open('AccessStaffPage');
      await front.getByRole('tab', { name: '我邀请的' }).tap();
      await front.getByRole('button', { name: '新建邀请' }).tap();
      await describeVisitor(phone, '访客', '检查校车');
    },
    send: ({ front }) => front.getByRole('button', { name: '确定邀请' }).tap(),
    path: '/v1/app/order',
    said: '未到访',
    truth: listed('AccessStaffPage', '未到访'),
  },

  'a visit is granted': {
    person: 'teacher',
    async begin(phone) {
      await phone.open('AccessStaffPage');
      await phone.front.getByRole('button', { name: '尚未回复' }).tap();
    },
    send: (phone) => confirm(phone, '同意来访'),
    path: '/v1/app/order/updateStatus',
    said: '未到访',
    once: true,
    // Checks the open page first, then the list below it, where no visit may still wait for a
    // reply.
    async truth(phone) {
      await expect(phone.front.locator('.tag')).toHaveText('未到访');
      await phone.device('back');
      await expect(phone.front.getByRole('button', { name: '尚未回复' })).toHaveCount(0);
    },
  },
};
