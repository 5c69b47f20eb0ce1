/*
 * Describes the submissions of safety records. One entry is generated for each kind in `KINDS` by
 * `created`; two more, about meetings, are written out and use the path of the first kind. The
 * entries that submit a record share `submit`.
 */
import { expect } from '../app.ts';
import type { Submission, Submissions } from '../submission.ts';
import { KINDS, TITLE, fillNewRecord, type SafetyRecordKind } from '../safety-kinds.ts';

const submit: Submission['send'] = (phone) => phone.tap('确定提交');

/**
 * Builds the entry for one kind. The new row is found by `TITLE`, so `fillNewRecord` must put it
 * into the record.
 */
const created = (kind: SafetyRecordKind): Submission => ({
  person: 'dispatcher',
  async begin(phone) {
    await phone.open(`${kind.page}ListPage`);
    await fillNewRecord(phone, kind);
  },
  send: submit,
  path: kind.path,
  message: '保存成功',
  expectResult: ({ front }) => expect(front.locator('app-safety-row').filter({ hasText: TITLE })).toHaveCount(1),
});

export const SAFETY_RECORDS: Submissions = {
  ...Object.fromEntries(KINDS.map((kind) => [`a new ${kind.page} is submitted`, created(kind)])),
  'a returned meeting is submitted': {
    person: 'principal',
    async begin(phone) {
      const { front } = phone;
      await phone.open('WorkingMeetingDetailPage', { id: 1 });
      await phone.tap('编辑');
      // A value with a T, as in 2099-03-02T08:00, shows that the stored record has reached the
      // form. What is filled in earlier could be overwritten by it.
      await expect(front.getByLabel('会议结束时间')).toHaveValue(/T/);
      await front.getByLabel('会议地点').fill('报告厅');
    },
    send: submit,
    path: KINDS[0]!.path,
    message: '保存成功',
    expectResult: ({ front }) => expect(front.getByText('已提交')).toBeVisible(),
  },
  'a meeting is deleted': {
    person: 'dispatcher',
    async begin(phone) {
      const { front } = phone;
      await phone.open('WorkingMeetingMylistPage');
      await phone.tap('编辑');
      await front.getByRole('checkbox', { name: '选择' }).first().check();
    },
    async send(phone) {
      await phone.tap('删除');
      await phone.answer('确认');
    },
    path: `${KINDS[0]!.path}/removeByIds`,
    message: '删除成功',
    sentOnce: true,
    // A second tap doesn't delete another record.
    async expectResult(phone) {
      // The selection has to be empty again after the deletion.
      await expect(phone.front.getByRole('button', { name: '取消已选 (0)' })).toBeVisible();
      await phone.tap('删除');
      await expect(phone.page.getByText('请选择要删除的数据')).toBeVisible();
    },
  },
};
