/*
 * Describes how visits are booked by a parent, offered by a teacher and granted by a teacher. The
 * first two plan a visit for the same day and share `expectListed`; the third answers a stored
 * request, so it checks the state on the visit's own page and then in the list.
 */
import { expect, type Phone } from '../app.ts';
import type { Submission, Submissions } from '../submission.ts';
import { fillVisitor } from '../steps.ts';

/**
 * The day that the list shows for a visit made with `fillVisitor`.
 */
const PLANNED = /2099\/03\/02/;

/** Expects one visit for the planned day in the list, with this state. */
const expectListed =
  (list: string, state: string): Submission['expectResult'] =>
  async (phone: Phone) => {
    // After a successful request, a page with the result covers the list.
    if ((await phone.device<{ name: string }>('front')).name !== list) await phone.device('back');
    await phone.expectPage(list, {});
    // The check needs exactly one matching button, so a visit that is booked twice fails. A
    // regular expression lets the state be a part of the button's text.
    await expect(phone.front.getByRole('button', { name: PLANNED })).toHaveText(new RegExp(state));
  };

export const VISITS: Submissions = {
  'a visit is booked': {
    person: 'mother',
    async begin(phone) {
      const { front } = phone;
      await phone.open('AccessManagementPage');
      await phone.tap('来访预约');
      await front.getByPlaceholder('请输入被访者手机号码').fill('13800000002');
      // The name appears once the number has been looked up; the rest of the form is filled in
      // after that.
      await expect(front.getByText('林晓燕')).toBeVisible();
      await fillVisitor(phone, '您的', '商量春游安排');
    },
    send: (phone) => phone.tap('提交'),
    path: '/v1/app/selfOrder',
    message: '您已预约成功',
    expectResult: expectListed('AccessManagementPage', '尚未回复'),
  },

  'a guest is invited': {
    person: 'teacher',
    async begin(phone) {
      const { front } = phone;
      await phone.open('AccessStaffPage');
      await front.getByRole('tab', { name: '我邀请的' }).tap();
      await phone.tap('新建邀请');
      await fillVisitor(phone, '访客', '检查校车');
    },
    send: (phone) => phone.tap('确定邀请'),
    path: '/v1/app/order',
    message: '未到访',
    expectResult: expectListed('AccessStaffPage', '未到访'),
  },

  'a visit is granted': {
    person: 'teacher',
    async begin(phone) {
      await phone.open('AccessStaffPage');
      await phone.tap('尚未回复');
    },
    async send(phone) {
      await phone.tap('同意来访');
      await phone.answer('确定');
    },
    path: '/v1/app/order/updateStatus',
    message: '未到访',
    sentOnce: true,
    async expectResult(phone) {
      await expect(phone.front.locator('.tag')).toHaveText('未到访');
      await phone.device('back');
      await expect(phone.front.getByRole('button', { name: '尚未回复' })).toHaveCount(0);
    },
  },
};
