/*
 * Describes the requests around a report of bullying as entries of a `Submissions` table:
 * reporting, correcting, dispatching, settling and taking back. Each entry opens a page as a
 * certain person, fills in what the request needs, sends it and then checks the list or record for
 * a single effect.
 */
import { expect } from '../app.ts';
import type { Submissions } from '../submission.ts';
import { choosePeople, pickOneArea, revoke, tapSubmit } from '../steps.ts';

/**
 * A new report and a correction go to this same path; the other requests append their own segment.
 */
const REPORTS = '/v1/app/bullyReport';
const STORY = '孩子在操场被三个同学推倒';

export const BULLYING: Submissions = {
  'bullying is reported': {
    person: 'parent',
    async begin(phone) {
      await phone.open('BullyingPage');
      await phone.tap('手动上报');
      await pickOneArea(phone, '欺凌区域', '田径场');
      await phone.front.getByLabel('欺凌文字描述').fill(STORY);
    },
    // `tapSubmit` wouldn't find this button, as it matches only the exact label 提交.
    send: (phone) => phone.tap('确定提交'),
    path: REPORTS,
    message: '提交成功',
    // Exactly one row: a request carried out twice would leave two, a lost one none.
    expectResult: ({ front }) => expect(front.getByRole('button', { name: STORY })).toHaveCount(1),
  },
  'a report of bullying is corrected': {
    person: 'parent',
    async begin(phone) {
      await phone.open('BullyingPage');
      await phone.tap('孩子放学后');
      await phone.tap('修改上报');
      await phone.front.getByLabel('欺凌文字描述').fill(STORY);
    },
    send: (phone) => phone.tap('确定提交'),
    path: REPORTS,
    message: '提交成功',
    expectResult: ({ front }) => expect(front.getByText(STORY)).toHaveCount(1),
  },
  'a report of bullying is dispatched': {
    person: 'dispatcher',
    async begin(phone) {
      await phone.open('BullyingTodoPage');
      await phone.tap('孩子放学后');
      await choosePeople(phone, '化解负责人', '周明远');
      await phone.front.getByLabel('化解欺凌建议').fill('先联系双方家长');
    },
    send: tapSubmit,
    path: `${REPORTS}/dispatch`,
    message: '提交成功',
    // The dispatched report has left the list, so its row must be gone.
    expectResult: ({ front }) => expect(front.getByRole('button', { name: '孩子放学后' })).toHaveCount(0),
  },
  'bullying is settled': {
    person: 'principal',
    async begin(phone) {
      await phone.open('BullyingTodoPage');
      await phone.front.getByRole('tab', { name: '待化解' }).tap();
      await phone.tap('三名同学给班里一个女生起外号');
      await phone.front.getByLabel('情况说明').fill('三人当面道歉');
    },
    send: tapSubmit,
    path: `${REPORTS}/dealwith`,
    message: '提交成功',
    expectResult: ({ front }) =>
      expect(front.getByRole('button', { name: '三名同学给班里一个女生起外号' })).toHaveCount(0),
  },
  'a report of bullying is taken back': {
    person: 'dispatcher',
    // `void` drops the result of `open`, as `begin` must resolve to nothing.
    begin: async (phone) => void (await phone.open('BullyingTodoPage')),
    send: revoke,
    path: `${REPORTS}/reback`,
    message: '',
    sentOnce: true,
    expectResult: ({ front }) => expect(front.getByRole('button', { name: '孩子放学后' })).toHaveCount(0),
  },
};
