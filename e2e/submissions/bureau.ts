/*
 * Describes the submissions of an inspection's workflow, from joining it to reporting it. In each
 * entry `begin` brings the phone up to the last step before the request, `send` makes that step,
 * and `expectResult` looks at the page afterwards. The later stages of the returned inspection are
 * reached by going through the earlier ones, so the last entry hands in the table and reports the
 * documents within `begin`.
 */
import { expect, type Phone } from '../app.ts';
import type { Submissions } from '../submission.ts';

const card = ({ front }: Phone, text: string) => front.locator('article', { hasText: text });

async function open(phone: Phone, inspection: string, button: string): Promise<void> {
  await phone.open('BureauListPage');
  // More than one card can contain the text, and a tap needs a single element, hence `first`.
  await card(phone, inspection).first().getByRole('button', { name: button }).tap();
  // Waits for the inspection's own page, so that the caller's next tap can't land on the list.
  await expect(phone.front.getByRole('heading', { name: inspection })).toBeVisible();
}

/**
 * Makes the reload after the lost reply fail. With the inspection's new state, the page would have no button for a
 * second tap.
 */
const dropNextReload = (phone: Phone, inspection: string) =>
  phone.answerNext({ path: `/v1/checkMainTask/${inspection}/read`, drop: true });

const RETURNED = '冬春季消防安全检查';

async function submitTable(phone: Phone): Promise<void> {
  // The anchors keep out longer labels that contain the same word, such as 完成提交.
  await phone.tap(/^提交$/);
  await phone.answer('是');
}

/** Corrects the returned table, because its documents can't be reported before. */
async function openDocuments(phone: Phone): Promise<void> {
  await open(phone, RETURNED, '修改填报');
  await phone.tap('编辑');
  await submitTable(phone);
  await phone.answer('确认');
  await card(phone, '消防安全自查表').getByRole('button', { name: '盖章文件' }).tap();
  await phone.tap('上传盖章文件');
}

async function reportDocuments(phone: Phone): Promise<void> {
  await phone.tap('上报');
  await phone.answer('是');
}

export const INSPECTIONS: Submissions = {
  'an inspection is joined': {
    person: 'dispatcher',
    async begin(phone) {
      await open(phone, '春季开学校园安全专项检查', '开始检查');
      await dropNextReload(phone, 'inspection-1');
    },
    send: (phone) => phone.tap('开始检查'),
    path: '/v1/checkMainTask/inspection-1/join',
    message: '',
    sentOnce: true,
    async expectResult(phone) {
      await phone.tap('开始检查');
      await expect(phone.front.getByRole('button', { name: '填报' })).toHaveCount(2);
    },
  },
  'a returned table is handed in': {
    person: 'dispatcher',
    async begin(phone) {
      await open(phone, RETURNED, '修改填报');
      await phone.tap('编辑');
      await phone.front.getByLabel('参加人数').fill('612');
    },
    send: submitTable,
    path: '/v1/checkTask/inspection-3-table-1/ledger/submit',
    message: '提交成功，请尽快上报相应盖章文件',
    expectResult: (phone) => expect(card(phone, '消防安全自查表')).toContainText('表格已填报'),
  },
  'stamped documents are reported': {
    person: 'dispatcher',
    async begin(phone) {
      await openDocuments(phone);
      await phone.tap('删除附件清单.xlsx');
      await phone.answer('确定');
    },
    send: reportDocuments,
    path: '/v1/checkTask/inspection-3-table-1/attachment/report',
    message: '上报成功',
    async expectResult({ front }) {
      await expect(front.getByRole('heading', { name: '教育局检查盖章文件' })).toBeVisible();
      // `begin` removed this file before the report, so it mustn't come back with the reported
      // documents.
      await expect(front.getByText('附件清单')).toHaveCount(0);
    },
  },
  'an inspection is reported': {
    person: 'dispatcher',
    async begin(phone) {
      await openDocuments(phone);
      await reportDocuments(phone);
      await expect(phone.front.getByRole('heading', { name: '教育局检查盖章文件' })).toBeVisible();
      await phone.device('back');
      // Both texts show that the page is drawn again. Only then may `dropNextReload` be set up, or
      // a reading started by going back could use up the dropped answer.
      await expect(phone.front.getByText('盖章文件已上传')).toHaveCount(2);
      await dropNextReload(phone, 'inspection-3');
    },
    send: (phone) => phone.tap('完成提交'),
    path: '/v1/checkMainTask/inspection-3/report',
    message: '提交成功',
    async expectResult(phone) {
      const confirm = phone.page.getByRole('button', { name: '确认' });
      // `isVisible` answers at once without waiting, so the dialog is confirmed if it is open and
      // skipped if it isn't.
      if (await confirm.isVisible()) await confirm.tap();
      await expect(card(phone, RETURNED)).toContainText(/已提报|已完成/);
    },
  },
};
