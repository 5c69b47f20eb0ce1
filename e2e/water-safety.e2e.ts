/*
 * These tests take a semester's water record from draft to submission, on one phone or on two that
 * share the same service. They drive the pages through the steps of water-ledger.ts and use
 * `answerNext` to replace, delay, drop or lose a reply. That call has to come before the action
 * that sends the request. Afterwards they check what the screen shows and, where it matters, which
 * requests were sent.
 */
import { expect, test, type Phone } from './app.ts';
import { addEntry, chooseDevice, chooseSemester, removeEntry } from './water-ledger.ts';

const LEDGER = '/v1/waterledger';

async function leaveAndSave(phone: Phone): Promise<void> {
  await phone.device('back');
  await phone.answer('是', '已经填写数据，是否保存？');
}

test('a record can be saved, submitted later, and opened from its notification', async ({ phone, phoneOf }) => {
  test.slow();
  const { front } = phone;
  await phone.signIn('dispatcher');
  await phone.open('WaterSafetyListPage');
  await phone.tap('上报新记录');
  const semester = await chooseSemester(phone);
  // A locator is looked up on each use, so it can be made before the record exists and later serve
  // for both tabs.
  const row = front.getByRole('button', { name: `${semester}饮用水设备消毒维保记录` });
  await addEntry(phone, 'YS-001');
  await leaveAndSave(phone);

  await row.tap();
  await addEntry(phone, 'YS-003');
  // YS-003 was added last and took number 1, so YS-001 is now number 2.
  await phone.tap('2. 饮水机-YS-001');
  // An empty date has to keep the form open with its other values, because the next steps correct
  // it there and don't open the entry again.
  await front.getByLabel('选择日期').fill('');
  await phone.tap('确定');
  await phone.expectToast('请选择日期');
  await front.getByLabel('选择日期').fill('2026-12-29');
  await chooseDevice(phone, 'YS-002');
  await phone.tap('确定');
  await phone.tap('提交');
  await phone.answer('是', '是否确认提交？');
  await expect(front.getByRole('heading', { name: '消毒维保上报' })).toBeVisible();
  // Submitting moves the record from the first tab to 已填报, where the same locator finds it again.
  await expect(row).toHaveCount(0);
  await front.getByRole('tab', { name: '已填报' }).tap();
  await expect(row).toContainText('陈志刚');

  const principal = await phoneOf('principal');
  await principal.open('NotificationPage');
  await principal.front.getByText(`陈志刚上报了${semester}`).tap();
  await expect(principal.front.getByRole('button', { name: /提交|添加|编辑|删除/ })).toHaveCount(0);
  // Number 2 was saved as YS-001 and changed to YS-002 before submission, so finding it here shows
  // that the change reached the service.
  await principal.tap('2. 饮水机-YS-002');
  await expect(principal.front.getByText('吴建平')).toBeVisible();
  await expect(principal.front.getByRole('button', { name: '图片1' })).toBeVisible();
});

test('failed requests neither lose entries nor create a second record', async ({ phone, phoneOf }) => {
  const { front } = phone;
  await phone.signIn('dispatcher');
  await phone.open('WaterSafetyAddPage');
  await chooseSemester(phone, 1);
  await phone.expectToast('本学期已上报，请勿重复填写');
  // The previous semester is already reported, so tapping 添加 must not open the entry form. The
  // heading of the record page is still there.
  await phone.tap('添加');
  await expect(front.getByRole('heading', { name: '上报新记录' })).toBeVisible();
  await chooseSemester(phone);

  await phone.answerNext({ path: `${LEDGER}/create`, drop: true });
  // No entry exists yet. Choosing a semester is enough for the page to ask about saving.
  await leaveAndSave(phone);
  await phone.expectToast('网络连接失败，请重试');
  await addEntry(phone, 'YS-002');

  // Makes one attempt from the page as it stands. The three calls below differ only in the replies
  // prepared before them, so the entries have to survive each failure for the last call to
  // succeed.
  const submit = async (outcome: string) => {
    await phone.tap('提交');
    await phone.answer('是', '是否确认提交？');
    await phone.expectToast(outcome);
  };
  // The next attempt finds a colleague's reported record, which can't be changed.
  const theirs = { id: 'theirs', reportState: 'REPORTED' };
  await phone.answerNext({ path: `${LEDGER}/search`, body: { status: 0, data: { total: 1, rows: [theirs] } } });
  const entries = [{ deviceName: '饮水机-YS-009', maintainDate: '2026-12-01' }];
  await phone.answerNext({ path: '/v1/watermaintainrecord/theirs', body: { status: 0, data: entries } });
  await submit('本学期已上报，请勿重复填写');
  // The entry added on this phone must remain, rather than be replaced by YS-009 from the reported
  // record.
  await expect(front.getByRole('button', { name: '1. 饮水机-YS-002' })).toBeVisible();

  // The colleague chooses the semester before the lost reply creates water-7, and so starts
  // without knowing of that record.
  const colleague = await phoneOf('supervisor');
  await colleague.open('WaterSafetyAddPage');
  await chooseSemester(colleague);
  // The service creates the record as water-7, but the reply is lost.
  await phone.answerNext({ path: `${LEDGER}/create`, lose: true });
  await submit('网络连接失败，请重试');
  // The colleague has begun the same record, so the service refuses to create it again.
  await addEntry(colleague, 'YS-003');
  await leaveAndSave(colleague);
  await expect(colleague.front.getByRole('tablist')).toBeVisible();
  await submit('提交成功');
  expect(await phone.requests(`${LEDGER}/create`)).toHaveLength(3);
  // The path shows that the submission went to water-7, the record created when the reply was
  // lost, and not to a second one.
  const [sent] = await phone.requests(`${LEDGER}/water-7/submit`);
  // The list holds entries of both users: YS-002 from this phone and YS-003 from the colleague. It
  // also shows how typed values are converted: the quantity 2个 is sent as the number 2, and the
  // date gets a time of midnight.
  expect(sent?.body.insertList).toEqual([
    {
      deviceId: 'primary-device-5-2',
      deviceName: '饮水机-YS-002-二楼',
      maintainDate: '2026-12-30  00:00:00',
      cleanType: '',
      cleanInfo: '',
      clean: '',
      maintainDeviceName: '',
      maintainDeviceCode: '',
      maintainDeviceNum: 2,
      fileUrls: expect.stringMatching(/\.(png|jpg)$/),
      maintainerQuanlity: 'YES',
      maintainer: '吴建平',
      checker: '陈志刚',
    },
    expect.objectContaining({ deviceName: '饮水机-YS-003-三楼' }),
  ]);
});

test('a stored record can be changed only after all its entries have loaded', async ({ phone }) => {
  const { front } = phone;
  await phone.signIn('dispatcher');
  for (const [answer, text] of [
    [{ status: 403 }, '暂无权限，请联系管理员配置权限'],
    [{ drop: true }, '网络连接失败，请重试'],
    [{ body: { status: 1001 } }, '记录查询失败或已被删除'],
  ] as const) {
    // Each pass prepares its own answer, because `answerNext` covers a single request. The three
    // failures must each show their own text in the page.
    await phone.answerNext({ path: `${LEDGER}/water-4/read`, ...answer });
    await phone.open('WaterSafetyEditPage', { id: 'water-4' });
    await expect(front.getByRole('alert')).toHaveText(text);
    await phone.device('back');
  }
  // Status 0 without `data` reports success but brings no entries. The page must treat that as a
  // failed load, because an editable empty list could be mistaken for the stored record.
  await phone.answerNext({ path: '/v1/watermaintainrecord/water-4', body: { status: 0 } });
  await phone.open('WaterSafetyEditPage', { id: 'water-4' });
  await expect(front.getByRole('alert')).toHaveText('获取设施设备信息失败');
  await expect(front.getByRole('button', { name: /添加|提交/ })).toHaveCount(0);
  await phone.tap('重新加载');
  await removeEntry(phone);
  // A single pattern requires the locator to match one element. This therefore checks that one
  // entry is left and that YS-002 moved from number 2 to number 1.
  await expect(front.getByRole('button', { name: /^\d\./ })).toHaveText(/^1\.\s*饮水机-YS-002/);
  await phone.device('back');
  await phone.answer('否', '已经填写数据，是否保存？');
  expect(await phone.requests(`${LEDGER}/water-4/tempsave`)).toHaveLength(0);
});

test('a record can’t be submitted while it reloads, and leaving while it is being sent doesn’t send it again', async ({
  phone,
}) => {
  const { front, page } = phone;
  const entry = front.getByRole('button', { name: /^\d\./ });
  await phone.signIn('dispatcher');
  await phone.open('WaterSafetyEditPage', { id: 'water-4' });
  await phone.tap('提交');
  await expect(page.getByRole('alertdialog')).toBeVisible();
  // The delay keeps the list empty long enough for the checks below to see the page while it
  // reloads.
  await phone.answerNext({ path: '/v1/watermaintainrecord/water-4', delay: 1500 });
  await phone.tapNotification('security-ledger', 'water-4');
  await expect(entry).toHaveCount(0);
  // Tapping the notification closes the question about submitting.
  await expect(page.getByRole('alertdialog')).toHaveCount(0);
  await expect(entry).toHaveCount(2);

  await removeEntry(phone);
  await phone.answerNext({ path: `${LEDGER}/water-4/submit`, delay: 3000 });
  await phone.tap('提交');
  await phone.answer('是', '是否确认提交？');
  await expect(page.getByText('提交中')).toBeVisible();
  await phone.device('back');
  await phone.device('back');
  await phone.answer('确定', '提交中，确定离开？');
  await expect(entry).toHaveCount(0);
  const sent = await phone.requests(`${LEDGER}/water-4/submit`);
  // Comparing with `[1]` checks two things: one request was sent, and it held the one entry left
  // after removing one of two.
  expect(sent.map(({ body }) => body.insertList.length)).toEqual([1]);
});

test('two users can edit one record without losing changes, even if requests fail', async ({ phone, phoneOf }) => {
  const colleague = await phoneOf('supervisor');
  await phone.signIn('dispatcher');
  // Both phones must show the stored entries before either changes them. Otherwise the second
  // would load the first one's changes and there would be nothing to merge.
  for (const one of [phone, colleague]) {
    await one.open('WaterSafetyEditPage', { id: 'water-4' });
    await expect(one.front.getByRole('button', { name: /^2\. 饮水机-YS-002/ })).toBeVisible();
  }
  await removeEntry(colleague);
  await addEntry(colleague, 'YS-003');
  await leaveAndSave(colleague);
  await expect(colleague.front.getByRole('tablist')).toBeVisible();

  await addEntry(phone, 'YS-004');
  await phone.answerNext({ path: '/v1/watermaintainrecord/water-4', drop: true });
  await leaveAndSave(phone);
  await phone.expectToast('网络连接失败，请重试');
  await expect(phone.page.getByRole('status')).toBeHidden();
  expect(await phone.requests(`${LEDGER}/water-4/tempsave`)).toHaveLength(1);
  await phone.answerNext({ path: `${LEDGER}/water-4/tempsave`, lose: true });
  await leaveAndSave(phone);
  await phone.expectToast('网络连接失败，请重试');

  // Despite the lost reply, the service has stored YS-004. Submitting must remove it there.
  await removeEntry(phone);
  await addEntry(phone, 'YS-001');
  await phone.tap('提交');
  await phone.answer('是', '是否确认提交？');
  await phone.expectToast('提交成功');
  // The colleague removed the first entry and added YS-003. This phone added YS-004, removed it
  // again and added YS-001, and nobody touched YS-002. Merged, that leaves YS-001, YS-002 and
  // YS-003. A list of patterns also checks the count and the order, so a leftover YS-004 would
  // fail here.
  await expect(phone.front.getByRole('button', { name: /^\d\./ })).toHaveText([/YS-001/, /YS-002/, /YS-003/]);
});

test('two users who begin the record of one semester fill in the same record, even if a request fails', async ({
  phone,
  phoneOf,
}) => {
  const colleague = await phoneOf('supervisor');
  await phone.signIn('dispatcher');
  // Both users add an entry before either saves, so each of them begins the record as a new one.
  for (const [one, device] of [
    [phone, 'YS-001'],
    [colleague, 'YS-003'],
  ] as const) {
    await one.open('WaterSafetyAddPage');
    await chooseSemester(one);
    await addEntry(one, device);
  }
  await phone.answerNext({ path: `${LEDGER}/create`, drop: true });
  await leaveAndSave(phone);
  await phone.expectToast('网络连接失败，请重试');
  await leaveAndSave(colleague);
  await expect(colleague.front.getByRole('tablist')).toBeVisible();
  // By now the colleague's save has gone through, so this submission has to add YS-001 to that
  // record and keep YS-003.
  await phone.tap('提交');
  await phone.answer('是', '是否确认提交？');
  await phone.expectToast('提交成功');
  await expect(phone.front.getByRole('button', { name: /^\d\./ })).toHaveText([/YS-001/, /YS-003/]);
});
