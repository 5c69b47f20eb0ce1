/*
 * Describes the submissions around a pupil's leave, from the parent's request to the teacher's
 * decision. `begin` opens the form or the leave, `send` makes the last tap, with a confirmation
 * where the app asks for one, and `expectResult` reads the list or the leave afterwards. Entries
 * that use `open` start on a list page first, because their result is that this list has become
 * empty.
 */
import { expect, type Phone } from '../app.ts';
import type { Submissions } from '../submission.ts';

const SERVICE = '/v1/appapi/studentvacateInfo';

/**
 * Opens a leave, and makes the reload after the lost reply fail. With the leave's new state, the page would have no
 * button for a second tap. With `readsAgain`, the page also reads the leave before it sends the request.
 */
async function open(phone: Phone, page: string, id: string, readsAgain = false): Promise<void> {
  const path = `${SERVICE}/${id}`;
  await phone.open(page, { id });
  // The page's first reading must be over before answers are set up, or it would use up one of
  // them.
  await expect(phone.front.getByText('审批流程')).toBeVisible();
  // Answers are used in order: the reading before the request gets a normal one, the reload after
  // it the dropped one.
  if (readsAgain) await phone.answerNext({ path });
  await phone.answerNext({ path, drop: true });
}

async function tapAndConfirm(phone: Phone, button: string): Promise<void> {
  await phone.tap(button);
  await phone.answer('确定');
}

export const LEAVES: Submissions = {
  'leave is requested': {
    person: 'mother',
    async begin(phone) {
      const { front } = phone;
      await phone.open('LeavePage');
      await phone.tap('我要请假');
      await front.getByLabel('开始时间').fill('2099-03-02T08:00');
      await front.getByLabel('结束时间').fill('2099-03-02T11:30');
      await front.getByText('咳嗽').tap();
      await front.getByLabel('请假事由').fill('去医院复查');
    },
    send: (phone) => phone.tap('提交'),
    path: `${SERVICE}/save`,
    message: '保存成功',
    // Exactly one row for the day: a request that is stored twice would show two.
    expectResult: ({ front }) => expect(front.getByRole('button', { name: /2099\/03\/02/ })).toHaveCount(1),
  },
  'refused leave is requested again': {
    person: 'mother',
    async begin(phone) {
      const { front } = phone;
      await phone.open('LeaveDetailPage', { id: 'leave-3' });
      await phone.tap('重新提交');
      await expect(front.getByText('林晓燕班主任')).toBeVisible();
      await front.getByLabel('请假事由').fill('改到周五下午复查');
    },
    send: (phone) => phone.tap('提交'),
    path: `${SERVICE}/save`,
    message: '保存成功',
    // An array compares number and order too: one new 待审批 stands above the two older leaves, and
    // the refused one stays as it was.
    expectResult: ({ front }) =>
      expect(front.getByRole('listitem').locator('strong')).toHaveText(['待审批', '审批拒绝', '待审批']),
  },
  'a request for leave is withdrawn': {
    person: 'mother',
    async begin(phone) {
      await phone.open('LeavePage');
      await open(phone, 'LeaveDetailPage', 'leave-2');
    },
    send: (phone) => tapAndConfirm(phone, '撤销'),
    path: `${SERVICE}/updateState`,
    message: '撤销成功',
    expectResult: ({ front }) => expect(front.getByText('没有数据')).toBeVisible(),
  },
  'leave is granted': {
    person: 'teacher',
    async begin(phone) {
      await phone.open('LeaveApprovalPage');
      await open(phone, 'LeaveApprovalDetailPage', 'leave-1', true);
      await phone.front.getByLabel('审批意见').fill('好好休息');
    },
    send: (phone) => tapAndConfirm(phone, '通过'),
    path: `${SERVICE}/leaveProUpdateState`,
    message: '操作成功',
    expectResult: ({ front }) => expect(front.getByText('没有数据')).toBeVisible(),
  },
  'granted leave is cancelled': {
    person: 'teacher',
    async begin(phone) {
      await phone.open('LeaveApprovalDetailPage', { id: 'leave-7' });
      await phone.tap('撤销');
      await phone.front.getByLabel('撤销说明').fill('家长来电，改期');
    },
    send: (phone) => phone.tap('确定'),
    path: `${SERVICE}/leaveProCancel`,
    message: '操作成功',
    expectResult: ({ front }) => expect(front.getByText('家长来电，改期')).toBeVisible(),
  },
};
