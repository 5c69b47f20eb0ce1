/*
 * Describes how a water record is created and submitted in one go, and how a stored one is
 * submitted. Both entries spread `submitted`, which confirms the question after the tap on 提交, and
 * add an entry to the ledger beforehand.
 */
import { expect } from '../app.ts';
import type { Submission, Submissions } from '../submission.ts';
import { addEntry, chooseSemester } from '../water-ledger.ts';

const LEDGER = '/v1/waterledger';

const submitted: Pick<Submission, 'person' | 'message' | 'send'> = {
  person: 'dispatcher',
  async send(phone) {
    await phone.tap('提交');
    await phone.answer('是', '是否确认提交？');
  },
  message: '提交成功',
};

export const WATER_SAFETY: Submissions = {
  'a water record is created': {
    ...submitted,
    async begin(phone) {
      await phone.open('WaterSafetyListPage');
      await phone.tap('上报新记录');
      await chooseSemester(phone);
      await addEntry(phone, 'YS-001');
    },
    path: `${LEDGER}/create`,
    // The new record is in 未填报 if it was created, but not submitted.
    expectResult: ({ front }) =>
      expect(async () => {
        const records = front.getByRole('button', { name: '饮用水设备消毒维保记录' });
        // Starts again at 0 in each attempt, as `toPass` repeats the whole function until it
        // succeeds.
        let count = 0;
        for (const tab of ['已填报', '未填报']) {
          await front.getByRole('tab', { name: tab }).tap();
          // `count` doesn't wait, so the tab must show a record before it is counted.
          await expect(records.first()).toBeVisible();
          count += await records.count();
        }
        // The sum is the same whichever tab holds the new record; a second copy would make it 6.
        expect(count).toBe(5);
      }).toPass(),
  },
  'a stored water record is submitted': {
    ...submitted,
    async begin(phone) {
      await phone.open('WaterSafetyListPage');
      await phone.tap('饮用水设备消毒维保记录');
      await addEntry(phone, 'YS-001');
    },
    path: `${LEDGER}/water-4/submit`,
    expectResult: ({ front }) => expect(front.getByText('没有数据')).toBeVisible(),
  },
};
