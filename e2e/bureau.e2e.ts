/*
 * Plays inspections through on one or two simulated phones, from starting the task to answering
 * its check tables, reporting stamped documents and completing it. The helpers at the top follow
 * the order that the app enforces: a table is submitted, its stamped file is reported, and only
 * then can the task be completed. Within a test, the steps build on the state that earlier steps
 * left behind, so their order matters. Where two phones are used, one of them usually holds an
 * outdated page on purpose. The checks read what the user sees and, where that isn't enough, the
 * bodies of the recorded requests.
 */
import { expect, test, type Phone } from './app.ts';
import { attach, pickOneArea } from './steps.ts';

const TASK = '春季开学校园安全专项检查';

/**
 * Finds a check entry or any article element by a part of its text. An action on it fails if
 * several elements match, so the text must be unique on the page, or the caller adds first().
 */
const card = ({ front }: Phone, text: string) => front.locator('app-check-entry, article', { hasText: text });

/**
 * Waits for the first photo to be shown, which doesn't mean that its upload has finished. The
 * exact name keeps 图片10 and the like from matching, and a page that already has a photo would pass
 * at once.
 */
async function addPhoto(phone: Phone): Promise<void> {
  await attach(phone, 'a.png');
  await expect(phone.front.getByRole('button', { name: '图片1', exact: true })).toBeVisible();
}

/**
 * The default pattern is anchored because longer labels such as 完成提交 also contain 提交. Two dialogs
 * follow: the question, then the success message. The final heading check makes sure that the app
 * is back on the task page before a caller taps anything there.
 */
async function submit(phone: Phone, button: string | RegExp = /^提交$/): Promise<void> {
  await phone.tap(button);
  await phone.answer('是');
  await phone.answer('确认', '提交成功，请尽快上报相应盖章文件');
  await expect(phone.front.locator('ion-header h1')).toHaveText('教育局检查任务');
}

/**
 * The message is a parameter because the same two taps can end in success, in a refusal or in a
 * notice that a colleague was faster.
 */
async function reportDocuments(phone: Phone, message: string): Promise<void> {
  await phone.tap('上报');
  await phone.answer('是');
  await phone.expectToast(message);
}

/**
 * Starts and ends on the task page. After the report the app is on the page of stamped files, so a
 * single "back" leads to the card, whose text must have changed by then.
 */
async function reportStampedFile(phone: Phone, table: string): Promise<void> {
  await card(phone, table).getByRole('button', { name: '盖章文件' }).tap();
  await phone.tap('上传盖章文件');
  await addPhoto(phone);
  await reportDocuments(phone, '上报成功');
  await expect(phone.front.locator('ion-header h1')).toHaveText('教育局检查盖章文件');
  await phone.device('back');
  await expect(card(phone, table)).toContainText('盖章文件已上传');
}

/**
 * Needs every table to be submitted and to have its stamped file. Otherwise the tap only brings up
 * a toast, and the wait for the dialog fails.
 */
async function completeTask(phone: Phone): Promise<void> {
  await phone.tap('完成提交');
  await phone.answer('确认');
  await expect(phone.front.locator('ion-header h1')).toHaveText('教育局检查表');
}

test('an inspection is joined, submitted, returned, corrected and finished', async ({ phone }) => {
  test.slow();
  const { front, page } = phone;
  await phone.signIn('dispatcher');
  // The number on this entry frames the first round: 4 before the inspection is started, 3 once it
  // has been completed.
  const todo = page.locator('.todo', { hasText: '教育局督查' });
  await expect(todo).toContainText('4');
  await todo.tap();
  await expect(front.getByText('被退回')).toBeVisible();
  await card(phone, TASK).getByRole('button', { name: '开始检查' }).tap();
  await expect(front.locator('ion-header h1')).toHaveText('教育局检查任务');
  await phone.tap('开始检查');

  // The first visit answers only a part of the table and saves it as a draft. Leaving and opening
  // the table again shows that the draft outlives the page.
  await card(phone, '校园安全专项检查表').getByRole('button', { name: '填报' }).tap();
  await card(phone, '责任书').getByText('未签订').tap();
  await card(phone, '责任书').getByLabel('隐患描述').fill('后勤处还没有签');
  await addPhoto(phone);
  await pickOneArea(phone, '隐患区域', '门卫室');
  await card(phone, '分管负责人').getByLabel('姓名').fill('陈志刚');
  await phone.tap('暂存');
  await phone.expectToast('暂存成功');
  await phone.device('back');

  await card(phone, '校园安全专项检查表').getByRole('button', { name: '填报' }).tap();
  // Each kind of input has to come back: a choice, a text, an area, a photo and a name.
  await expect(card(phone, '责任书').getByRole('radio', { name: '未签订' })).toBeChecked();
  await expect(card(phone, '责任书').getByLabel('隐患描述')).toHaveValue('后勤处还没有签');
  await expect(card(phone, '责任书')).toContainText('门卫室');
  await expect(card(phone, '责任书').getByRole('button', { name: '图片1', exact: true })).toBeVisible();
  await expect(card(phone, '分管负责人').getByLabel('姓名')).toHaveValue('陈志刚');
  // all() doesn't wait for elements but takes the fields present at that moment. The checks above
  // make sure that the table has loaded.
  for (const account of await front.getByLabel('自查情况').all()) await account.fill('已自查');
  // Without the exact match, 不符合 would be found too, since it contains 符合.
  await card(phone, '灭火器').getByText('符合', { exact: true }).tap();
  await card(phone, '每月检查').getByRole('button', { name: '满分' }).tap();
  await card(phone, '堆放杂物').getByText('符合', { exact: true }).tap();
  await card(phone, '安全出口').getByText('符合', { exact: true }).tap();
  await card(phone, '食品留样').getByPlaceholder('其他分数').fill('5.0');

  await phone.tap('查看汇总');
  await expect(front.getByText('不通过项：1 项')).toBeVisible();
  await phone.tap('查看不通过项');
  await expect(front.locator('app-check-entry')).toHaveCount(1);
  await card(phone, '责任书').getByText('部分签订').tap();
  await phone.device('back');
  // Declining to save discards the change, so 责任书 is still listed as failed and has to be changed
  // once more. Only after saving does the count fall from 1 to 0.
  await phone.answer('否', '是否保存当前修改');
  await phone.tap('查看不通过项');
  await card(phone, '责任书').getByText('部分签订').tap();
  await phone.tap('保存');
  await expect(front.getByText('不通过项：0 项')).toBeVisible();
  // Submitting an incomplete table leads back to the item without an answer.
  await phone.tap('确认提交');
  await expect(card(phone, '其他需要说明')).toBeInViewport();
  await card(phone, '其他需要说明').getByRole('textbox').fill('无');
  await phone.tap('查看汇总');
  await submit(phone, '确认提交');

  // The photo is still uploading when the user taps "上报".
  await page.route(
    '**/storage/public/**',
    async (route) => {
      // Holds the upload back until 上传中 is shown. A fast upload could otherwise finish before the
      // tap on 上报, and the case would go untested. Only the first upload is held.
      await page.getByText('上传中').waitFor();
      await route.continue();
    },
    { times: 1 },
  );
  await reportStampedFile(phone, '校园安全专项检查表');
  await card(phone, '校园周边环境排查表').getByRole('button', { name: '填报' }).tap();
  for (const item of ['占道经营', '减速带']) await card(phone, item).getByText('符合', { exact: true }).tap();
  await submit(phone);
  // Both tables are submitted now, but the second has no stamped file yet, so completing the task
  // is refused.
  await phone.tap('完成提交');
  await phone.expectToast('请完成任务后再提交');
  await reportStampedFile(phone, '校园周边环境排查表');
  await completeTask(phone);
  await expect(card(phone, TASK)).toBeHidden();
  await phone.device('back');
  await expect(todo).toContainText('3');

  await phone.open('BureauListPage');
  // The inspection changes its state without any action on this phone, so the tab is tapped again
  // until the task appears under it. The short inner timeout ends a failed round after half a
  // second instead of using up the whole time on one look.
  const expectReviewed = async (tab: string) =>
    expect(async () => {
      await front.getByRole('tab', { name: tab }).tap();
      await expect(card(phone, TASK)).toContainText(tab, { timeout: 500 });
    }).toPass();
  await expectReviewed('被退回');
  await card(phone, TASK).getByRole('button', { name: '修改填报' }).tap();
  await expect(card(phone, '校园安全专项检查表')).toContainText('被退回说明：灭火器检查记录缺少签字');
  await card(phone, '校园安全专项检查表').getByRole('button', { name: '编辑' }).tap();
  await card(phone, '每月检查').getByPlaceholder('其他分数').fill('9');
  await card(phone, '每月检查').getByLabel('隐患描述').fill('三月的记录没有签字');
  await pickOneArea(phone, '隐患区域', '门卫室');
  await submit(phone);
  await reportStampedFile(phone, '校园安全专项检查表');
  await completeTask(phone);
  await expectReviewed('已完成');
});

test('two people answer one table and report its documents, and keep what each of them entered', async ({
  phone,
  phoneOf,
}) => {
  const name = '校园周边环境排查表';
  const path = '/v1/checkTask/inspection-1-table-2';
  await phone.signIn('dispatcher');
  const colleague = await phoneOf('principal');
  for (const one of [phone, colleague]) await one.open('BureauTaskPage', { id: 'inspection-1' });
  await expect(colleague.front.getByRole('button', { name: '开始检查' })).toBeVisible();
  // The list covers the colleague's task page while the other phone starts the inspection. Going
  // back must refresh that page, or it would still offer 开始检查 instead of 填报.
  await colleague.open('BureauListPage');
  await phone.tap('开始检查');
  await expect(phone.front.getByRole('button', { name: '填报' })).toHaveCount(2);
  await colleague.device('back');
  // Both open the table before either has answered, so each page knows nothing of the other's
  // later answers.
  for (const one of [phone, colleague]) await card(one, name).getByRole('button', { name: '填报' }).tap();
  await card(phone, '占道经营').getByText('符合', { exact: true }).tap();
  await phone.tap('暂存');
  await phone.expectToast('暂存成功');

  // The colleague's phone adds the stored answer, so the table is complete.
  await card(colleague, '减速带').getByText('不符合').tap();
  await card(colleague, '减速带').getByLabel('隐患描述').fill('减速带松动，会绊倒人');
  await pickOneArea(colleague, '隐患区域', '门卫室');
  await submit(colleague);
  // The other phone hasn't loaded the danger. Saving there must not delete it.
  await card(phone, '占道经营').getByText('不符合').tap();
  await card(phone, '减速带').getByText('符合', { exact: true }).tap();
  await phone.tap('暂存');
  await expect(card(phone, '减速带').getByLabel('隐患描述')).toHaveValue('减速带松动，会绊倒人');
  // The last saved draft is what counts. This phone changed 占道经营 to 不符合, which is sent as 2. It
  // chose 符合 for 减速带, yet that item also goes out as 2 with the colleague's text, because the
  // danger already stored takes precedence.
  const [{ checkResults }] = (await phone.requests(`${path}/ledger/stage`)).at(-1)!.body.checkItems;
  expect(checkResults).toMatchObject([{ result: 2 }, { result: 2, reportDetail: '减速带松动，会绊倒人' }]);
  await phone.device('back');

  // Both add a photo before either reports, so the second report is based on an outdated list of
  // documents.
  for (const one of [phone, colleague]) {
    await card(one, name).getByRole('button', { name: '盖章文件' }).tap();
    await one.tap('上传盖章文件');
    await addPhoto(one);
  }
  await phone.device('back');
  // Cancelling keeps the page and its photo, so the report can follow from the same place.
  await phone.answer('取消', '盖章文件尚未上报');
  await reportDocuments(phone, '上报成功');
  await reportDocuments(colleague, '该上报已有新的进展，请查看');
  // The refused attempt has merged the lists: the colleague now sees the own photo and the one
  // from the other phone.
  await expect(colleague.front.getByRole('button', { name: /^图片/ })).toHaveCount(2);
  await reportDocuments(colleague, '上报成功');
  // Only two requests are recorded, with 1 and 2 addresses. The colleague's first attempt sent no
  // report, and the second didn't drop the other photo.
  expect((await phone.requests(`${path}/attachment/report`)).map(({ body }) => body.urls.length)).toEqual([1, 2]);
});

test('in a returned inspection, documents can be reported once the table is corrected', async ({ phone, phoneOf }) => {
  await phone.signIn('dispatcher');
  const colleague = await phoneOf('principal');
  for (const one of [phone, colleague]) await one.open('BureauTaskPage', { id: 'inspection-3' });
  await card(phone, '消防安全自查表').getByRole('button', { name: '盖章文件' }).tap();
  await phone.tap('上传盖章文件');
  // The refusal comes before any photo matters, as the returned table hasn't been corrected yet.
  // The same page then succeeds below without being reopened, once the colleague has submitted the
  // table.
  await reportDocuments(phone, '请先填写并提交检查内容');
  await colleague.tap('编辑');
  await submit(colleague);
  await reportDocuments(phone, '上报成功');

  // The colleague's page doesn't know yet that the documents are there.
  await colleague.tap('完成提交');
  await colleague.expectToast('请完成任务后再提交');
  // The refused attempt also refreshes the page: both cards now show their documents.
  await expect(colleague.front.getByText('盖章文件已上传')).toHaveCount(2);
});

test('an inspection shown read-only becomes editable after a tap on its notification', async ({ phone }) => {
  await phone.signIn('dispatcher');
  await phone.open('BureauListPage');
  await card(phone, TASK).getByRole('button', { name: '查看' }).tap();
  await phone.expectPage('BureauTaskPage', { readOnly: true });
  // The task was found by its title, so its id is taken from the parameters of the open page. The
  // notification must name the same record to turn this view into an editable one.
  const { id } = (await phone.device<{ params: { id: string } }>('front')).params;
  await expect(phone.front.getByRole('button', { name: '开始检查' })).toBeHidden();
  await phone.tapNotification('bureau', id);
  await phone.tap('开始检查');
  await expect(phone.front.getByRole('button', { name: '完成提交' })).toBeVisible();
});

test('if the user leaves a changed table and saving fails, the table stays open', async ({ phone }) => {
  const { front, page } = phone;
  const stage = '/v1/checkTask/inspection-4-table-1/ledger/stage';
  await phone.signIn('dispatcher');
  await phone.open('BureauTaskPage', { id: 'inspection-4' });
  await phone.tap('填报');
  await card(phone, '插座').first().getByText('不符合').tap();
  await card(phone, '插座').first().getByLabel('隐患描述').fill('插座烧黑');
  // Before the submission, the app reads the answers of colleagues. The first "back" closes the cover.
  await phone.answerNext({ path: '/v1/checkTask/inspection-4-table-1/ledger/detail', delay: 1500 });
  await phone.tap(/^提交$/);
  await expect(page.getByText('加载中', { exact: true })).toBeVisible();
  await phone.device('back');
  // Two kinds of failure: a broken connection, which gets a general message, and a refusal, whose
  // own message is shown. After each, the text must still be there and the loading status gone
  // before the next "back".
  for (const failure of [{ drop: true }, { body: { status: 409, message: '该表格正在汇总' } }]) {
    await phone.answerNext({ path: stage, ...failure });
    await phone.device('back');
    await phone.answer('是', '是否暂存当前修改');
    await phone.expectToast(failure.body?.message ?? '网络连接失败，请重试');
    await expect(card(phone, '插座').first().getByLabel('隐患描述')).toHaveValue('插座烧黑');
    await expect(page.getByRole('status')).toBeHidden();
  }
  // No failure is prepared this time, so the draft is saved and the page closes.
  await phone.device('back');
  await phone.answer('是');
  await expect(front.locator('ion-header h1')).toHaveText('教育局检查任务');
  const { body } = (await phone.requests(stage)).at(-1)!;
  expect(body.checkItems[0].checkResults[0]).toMatchObject({ reportDetail: '插座烧黑' });
  // The entered texts are shown before the names of the areas have loaded.
  await phone.answerNext({ path: '/v1/area/tree', delay: 1500 });
  // A tap anywhere on the card opens the table.
  await card(phone, '校舍逐室排查表').tap({ position: { x: 20, y: 20 } });
  await expect(card(phone, '插座').first().getByLabel('隐患描述')).toHaveValue('插座烧黑');
  // The general text 原有区域 is shown only while the names are loading, so it has to be checked
  // before 101教室.
  await expect(card(phone, '插座').first()).toContainText('原有区域');
  await expect(card(phone, '插座').first()).toContainText('101教室');
  // Nothing was changed on this visit, so the page closes without asking about a draft.
  await phone.device('back');
  await expect(front.locator('ion-header h1')).toHaveText('教育局检查任务');
});

test('submitting an incomplete table scrolls to the first unanswered item, even far down', async ({ phone }) => {
  await phone.signIn('dispatcher');
  const options = [{ id: 1, name: '符合' }];
  // Only item 470 has no answer. The other 499 do, so the scroll can have just one target.
  const itemOptions = Array.from({ length: 500 }, (_, place) => ({
    id: place,
    title: `第${place}项`,
    type: 'RADIO',
    options,
    checkResult: place === 470 ? null : { result: 1, passed: 1 },
  }));
  const data = [{ id: 1, name: '逐项检查', isSelfCheck: 'NO', itemOptions }];
  await phone.answerNext({ path: '/v1/checkTask/inspection-4-table-1/ledger/detail', body: { status: 0, data } });
  await phone.open('BureauDetailPage', { id: 'inspection-4-table-1' });
  await expect(card(phone, '第0项')).toBeInViewport();
  await phone.tap(/^提交$/);
  await expect(card(phone, '第470项')).toBeInViewport({ ratio: 1 });
  // Item 200 isn't in the page at all, which shows that the list renders only a part of its items.
  // The scroll therefore had to reach an item that may not have existed when 提交 was tapped.
  await expect(card(phone, '第200项')).toHaveCount(0);
});
