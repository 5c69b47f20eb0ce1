/*
 * Describes the submission of a monthly safety report: `begin` fills in a new form, and the result
 * is found in the list by the title of the current month.
 */
import { expect } from '../app.ts';
import type { Submissions } from '../submission.ts';

export const MONTH_REPORTS: Submissions = {
  'a monthly report is submitted': {
    person: 'dispatcher',
    async begin(phone) {
      const { front } = phone;
      await phone.open('SafetyMonthReportPage');
      await phone.tap('创建月报');
      await front.getByLabel('安全责任人').fill('周明远');
      await front.getByLabel('交通事故重伤人数').fill('1');
      await front.getByLabel('事故简况').fill('放学时被电动车撞倒');
      await front.getByLabel('上访维稳综治情况').fill('无上访');
      await front.getByLabel('安全生产情况').fill('已全面检查');
    },
    send: (phone) => phone.tap(/^提交$/),
    path: '/v1/webapi/monthlyreport/app',
    message: '保存成功',
    expectResult: ({ front }) => {
      const now = new Date();
      // `getMonth` counts from 0, so March gives 2, then 3, then 03, as in 2099年03月校园安全月报.
      const month = `${now.getFullYear()}年${`${now.getMonth() + 1}`.padStart(2, '0')}月校园安全月报`;
      return expect(front.getByRole('button', { name: month })).toHaveCount(1);
    },
  },
};
