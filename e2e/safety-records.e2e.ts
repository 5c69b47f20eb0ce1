/*
 * Takes safety records through their life: draft, submission, return, correction, search, export
 * and deletion. The first test runs once for each entry of KINDS, whose labels and paths it uses,
 * while the others probe one kind in depth. Many of them queue failing, delayed or invented
 * answers with answerNext and then compare the requests that reached the service, because a lost
 * reply must neither duplicate a record nor lose entries.
 */
import { expect, test, type Phone } from './app.ts';
import { KINDS, TITLE, YEAR, chooseTopics, fillNewRecord } from './safety-kinds.ts';
import { simulateSmallPhone } from './small-phone.ts';
import { attach } from './steps.ts';

const rows = ({ front }: Phone) => front.locator('app-safety-row');

for (const kind of KINDS) {
  test(`${kind.name}: a draft is submitted, found and exported, and its files are downloaded`, async ({ phone }) => {
    // Triples the time limit, since the whole life of a record is played through in one test.
    test.slow();
    const { front, page } = phone;
    await phone.signIn('dispatcher');
    // Opened before the form, so that the back key leads from the form to this list.
    await phone.open(`${kind.page}ListPage`);
    await fillNewRecord(phone, kind);
    await attach(phone, '现场.png', '过程.mp4');
    await phone.tap('存为草稿');
    await phone.expectToast('保存草稿成功');
    await phone.device('back');

    await phone.tap(/^管理$/);
    await front.getByRole('tab', { name: '未提交' }).tap();
    await rows(phone).filter({ hasText: TITLE }).tap();
    await expect(front.getByText('用电安全、消防安全')).toBeVisible();
    await phone.tap('编辑');
    // The new ending tells the submitted record from its draft in the search further below.
    await front.getByLabel(kind.title).fill(`${TITLE}（定稿）`);
    await phone.tap('确定提交');
    await phone.expectToast('保存成功');
    await expect(front.getByText('已提交')).toBeVisible();
    await expect(front.getByRole('button', { name: '编辑' })).toBeHidden();
    await phone.tap('下载附件');
    await phone.expectToast('下载成功，可在我的下载中查看');
    await expect(page.getByRole('status')).toBeHidden();
    await phone.tap('导出记录清单');
    await phone.answer('导出');
    await phone.expectToast('导出成功，可在我的下载中查看');
    await phone.device('back');

    await front.getByRole('tab', { name: '已退回' }).tap();
    await rows(phone).filter({ hasText: '已退回' }).tap();
    await expect(front.getByText('情况说明.pdf')).toBeVisible();
    await phone.tap('编辑');
    await chooseTopics(phone, '用电安全');
    // chooseTopics only checks boxes and never clears one, so the record's earlier topics stay and
    // the new one is added at the end.
    await expect(front.getByText('防溺水、防雷电、消防安全、用电安全')).toBeVisible();
    await phone.tap('删除图片1');
    await phone.answer('确定');
    await phone.tap('确定提交');
    await expect(front.getByText('已提交')).toBeVisible();
    // Deleting a picture must not take the other attachments with it.
    await expect(front.getByText('情况说明.pdf')).toBeVisible();
    await phone.device('back');

    await front.getByRole('tab', { name: '未提交' }).tap();
    // Waits for the rows of this tab, because 全选 should not be applied to those of the tab shown
    // before.
    await expect(rows(phone).first()).toContainText('未提交');
    await phone.tap('编辑');
    await front.getByRole('checkbox', { name: '全选' }).check();
    await phone.tap('删除');
    await phone.answer('确认');
    await phone.expectToast('删除成功');
    await expect(front.getByText('没有数据')).toBeVisible();
    await phone.device('back');

    // Waits until the list of the user's own records is closed, because it has a search field, too.
    await expect(front.getByRole('button', { name: '管理', exact: true })).toBeVisible();
    await front.getByRole('searchbox').fill(TITLE);
    await front.getByRole('searchbox').press('Enter');
    // An array demands exactly as many rows as it has entries. One row means that the draft became
    // the submitted record and wasn't stored beside it.
    await expect(rows(phone)).toHaveText([/（定稿）/]);
    await expect(page.getByRole('status')).toBeHidden();
    await phone.tap('导出记录清单');
    await phone.answer('导出');
    await phone.expectToast('导出成功，可在我的下载中查看');
    await phone.open('UserDownloadPage');
    const day = `${YEAR}年01月01日`;
    // The export of the whole list is named after the year, while the export and the attachments
    // of a single record carry the day on which it starts.
    for (const name of [`${YEAR}年度${kind.sheet}_`, `${day}${kind.sheet}_`, `${day}${kind.attachment}2_`]) {
      await expect(front.getByText(name)).toBeVisible();
    }
  });
}

const MEETINGS = KINDS[0]!.path;

test('a returned record keeps all fields and files that were not changed', async ({ phone }) => {
  const { front } = phone;
  const file = (id: number, name: string) => ({
    id,
    fileName: name,
    fileUrl: `${phone.gateway.url}/storage/photo/${name}`,
  });
  const files = [file(71, '说明.pdf'), file(72, '现场.jpg')];
  // These are the fields that the app must send back. The times are in seconds and don't fall on
  // full minutes (27 and 59 seconds past), so they would change if they were rebuilt from a form
  // field that holds only minutes.
  const record = {
    id: 9,
    topicId: '4,8,1',
    startTime: 1804032027,
    endTime: 1804060859,
    site: '会议室',
    compere: '周明远',
    record: '陈志刚',
    attend: '全体',
    title: '防溺水',
    content: '家访',
    share: 1,
  };
  // Adds what the service returns but must not get back: topicName and createBy. The domain of the
  // files below is left out as well.
  const stored = {
    ...record,
    topicName: '防溺水、防雷电、疫情、流感防控、消防安全',
    state: 2,
    createBy: 'primary-principal',
  };
  const fileList = files.map((one) => ({ ...one, domain: 'primary' }));
  await phone.signIn('principal');
  // The two answers are used up in turn. Opening the page gets state 1, a submitted record that
  // can't be edited; 重新加载 gets state 2, which can.
  for (const state of [1, 2])
    await phone.answerNext({ path: `${MEETINGS}/9`, body: { code: 200, result: { ...stored, state, fileList } } });
  await phone.answerNext({ path: MEETINGS, body: { code: 200 } });
  await phone.open('WorkingMeetingEditPage', { id: 9 });
  await expect(front.getByText('记录已提交，不能再修改')).toBeVisible();
  await expect(front.getByRole('textbox')).toHaveCount(0);
  await phone.tap('重新加载');
  await expect(front.getByText(stored.topicName)).toBeVisible();
  await front.getByLabel('会议地点').fill('报告厅');
  await phone.tap('存为草稿');
  await phone.expectToast('保存草稿成功');
  const [sent] = await phone.requests(MEETINGS);
  expect(sent).toMatchObject({ method: 'PUT' });
  // toEqual fails on any additional field. Only the place and the state, 0 for a draft, may
  // differ. The files are blanked here because their order is free; the next two checks compare
  // them.
  expect({ ...sent!.body, fileList: [] }).toEqual({ ...record, site: '报告厅', state: 0, fileList: [] });
  expect(sent!.body.fileList).toHaveLength(2);
  expect(sent!.body.fileList).toEqual(expect.arrayContaining(files));
  await phone.tap(/^主题/);
  // A topic's name may itself contain 、. The text has five parts, but topicId '4,8,1' has three
  // ids, so the selection can't be derived by splitting the text.
  await expect(front.getByRole('checkbox', { checked: true })).toHaveCount(3);
  await expect(front.getByLabel('疫情、流感防控')).toBeChecked();
  await phone.tap('确定');
  await expect(front.getByText(stored.topicName)).toBeVisible();
});

test('a form keeps its entries after failed requests, and creates only one record', async ({ phone }) => {
  const { front, page } = phone;
  await phone.signIn('dispatcher');
  await fillNewRecord(phone, KINDS[0]!);
  await attach(phone, '现场.png');
  // The three ways to fail differ in what is stored: nothing after a refusal or a dropped request,
  // but the record after a lost reply.
  for (const [failure, message] of [
    [{ body: { code: 1004, message: 'denied' } }, '抱歉：您无权限访问'],
    [{ drop: true }, '网络连接失败，请重试'],
    [{ lose: true }, '网络连接失败，请重试'],
  ] as const) {
    await phone.answerNext({ path: MEETINGS, ...failure });
    await phone.tap('存为草稿');
    await phone.expectToast(message);
    // The last two failures show the same message, so the old one must be gone before the next
    // round or it could pass for the new one.
    await expect(page.getByRole('status')).toBeHidden();
  }
  await expect(front.getByLabel('中心议题')).toHaveValue(TITLE);
  await front.getByLabel('会议地点').fill('报告厅');
  await phone.answerNext({ path: MEETINGS, delay: 500 });
  // Clicks the matching buttons twice within one script, without the waiting that tap does in
  // between. Only one request may come of it.
  await front.getByRole('button', { name: /存为草稿|确定提交/ }).evaluateAll((buttons) => {
    for (const button of [...buttons, ...buttons]) (button as HTMLElement).click();
  });
  await phone.expectToast('保存草稿成功');
  await phone.tap('确定提交');
  // The refused, the dropped and the lost request are the three POSTs. As the lost one was stored,
  // the next save is a PUT, and so is the submission.
  await expect
    .poll(async () => (await phone.requests(MEETINGS)).map(({ method }) => method))
    .toEqual(['POST', 'POST', 'POST', 'PUT', 'PUT']);
  // Without its id, the service would store the photo a second time.
  for (const { body } of (await phone.requests(MEETINGS)).slice(-2)) {
    expect(body.fileList).toMatchObject([{ id: expect.any(Number) }]);
  }
});

test('submitting a changed record again after a lost reply asks for confirmation', async ({ phone }) => {
  const { front } = phone;
  await phone.signIn('dispatcher');
  await fillNewRecord(phone, KINDS[0]!);
  await phone.answerNext({ path: MEETINGS, lose: true });
  await phone.tap('确定提交');
  await phone.expectToast('网络连接失败，请重试');
  await front.getByLabel('会议地点').fill('报告厅');
  await phone.tap('确定提交');
  // After a lost reply the app can't know whether the submission was stored, so it leaves the
  // decision to the user.
  await phone.answer('取消', '上次可能已经提交成功，确定再次提交？');
  await phone.tap('确定提交');
  await phone.answer('确定', '上次可能已经提交成功，确定再次提交？');
  await phone.expectToast('保存成功');
  // Cancelling sends nothing, so there are two requests and not three. Once confirmed, the changed
  // record goes out as a new POST, unlike the draft in the test above, which became a PUT.
  expect((await phone.requests(MEETINGS)).map(({ method }) => method)).toEqual(['POST', 'POST']);
});

test('a draft can be saved without a confirmation after the user undoes a change that failed to save', async ({
  phone,
}) => {
  const place = phone.front.getByLabel('会议地点');
  await phone.signIn('dispatcher');
  await fillNewRecord(phone, KINDS[0]!);
  await phone.tap('存为草稿');
  await phone.expectToast('保存草稿成功');
  // Read after saving, so it is the value that the service holds. Putting it back leaves nothing
  // that differs from the last successful save.
  const stored = await place.inputValue();
  await place.fill('报告厅');
  await phone.answerNext({ path: MEETINGS, drop: true });
  await phone.tap('存为草稿');
  await phone.expectToast('网络连接失败，请重试');
  await place.fill(stored);
  await phone.tap('存为草稿');
  // No dialog is answered here, so a question from the app would keep this toast from appearing.
  await phone.expectToast('保存草稿成功');
});

test('deleting records while the list loads neither hides nor repeats other rows', async ({ phone }) => {
  const { front } = phone;
  await phone.signIn('dispatcher');
  await phone.open('WorkingMeetingMylistPage');
  await expect(rows(phone).first()).toBeVisible();
  await phone.tap('编辑');
  for (const place of [0, 1, 2]) await front.locator('ion-content').getByRole('checkbox').nth(place).check();
  // Holds back the second page, so that it is requested before the deletion and answered after it.
  // Deleting three rows moves the later ones up, which shifts the borders between pages.
  await phone.answerNext({ path: `${MEETINGS}/page`, delay: 2000 });
  await front.locator('ion-content').evaluate((content: HTMLIonContentElement) => content.scrollToBottom());
  // The deletion may start only when the request for the second page is on its way.
  await expect.poll(() => phone.requests(`${MEETINGS}/page`)).toHaveLength(2);
  await phone.tap('删除');
  await phone.answer('确认');
  await phone.expectToast('删除成功');
  await expect(front.getByText('我是有底线的')).toBeAttached();
  // On a screen this tall, the remaining rows don't depend on the scroll position.
  await phone.page.setViewportSize({ width: 390, height: 3000 });
  // Three of twelve records were deleted.
  await expect(rows(phone)).toHaveCount(9);
  // The count alone would accept a repeated row in place of a hidden one, so the texts must
  // differ, too.
  expect(new Set(await rows(phone).allTextContents()).size).toBe(9);
});

test('deleting a record again after a lost reply succeeds', async ({ phone }) => {
  await phone.signIn('dispatcher');
  await phone.open('WorkingMeetingMylistPage');
  await phone.tap('编辑');
  await phone.front.getByRole('checkbox', { name: '选择' }).first().check();
  await phone.answerNext({ path: `${MEETINGS}/removeByIds`, lose: true });
  // If the list were loaded again after the lost reply, the deleted record would vanish. With this
  // request dropped it stays on the screen, and the second round deletes a record that no longer
  // exists.
  await phone.answerNext({ path: `${MEETINGS}/page`, drop: true });
  for (const outcome of ['网络连接失败，请重试', '删除成功']) {
    await phone.tap('删除');
    await phone.answer('确认');
    await phone.expectToast(outcome);
  }
});

test('a search and its export use year, type and text, even if the types load late', async ({ phone }) => {
  const { front } = phone;
  const WORK = '/v1/appapi/safetyRecordWork';
  // Leaves out the parameters that identify the user, so that the rest can be compared exactly.
  const lastQuery = async (path: string) => {
    const query = await phone.lastQuery(`${WORK}/${path}`);
    return Object.fromEntries([...query].filter(([key]) => !['access_token', 'domain', 'userId'].includes(key)));
  };
  await phone.signIn('dispatcher');
  await phone.answerNext({ path: '/v1/webapi/safetyRecordWorkType/findAll', delay: 5000 });
  await phone.open('WorkingRecordListPage');
  await expect(rows(phone).first()).toBeVisible();
  // The rows are loaded without waiting for the types, whose answer is still held back.
  expect(await lastQuery('page')).toEqual({ time: `${YEAR}`, state: '1', page: '1' });
  await phone.tap('全部分类');
  await phone.answer('设施维护');
  await phone.tap(new RegExp(`^${YEAR}年$`));
  await phone.answer(`${YEAR - 1}年`);
  const search = {
    time: `${YEAR - 1}`,
    state: '1',
    keywords: '',
    workTypeId: '4',
    createBy: '',
    page: '1',
    size: '10',
  };
  await expect.poll(() => lastQuery('page')).toEqual(search);

  // Typed but not confirmed with Enter. The export uses the text at once, whereas the list keeps
  // its last search until it is refreshed. The characters %, & and # have a meaning in a URL and
  // arrive intact only if they are escaped.
  await front.getByRole('searchbox').fill('50% & #1');
  await phone.tap('导出记录清单');
  await phone.answer('导出');
  await phone.expectToast('导出成功，可在我的下载中查看');
  // The export names the same filters differently: year for time and typeId for workTypeId.
  expect(await lastQuery('exportToList')).toEqual({ year: search.time, state: '1', keywords: '50% & #1', typeId: '4' });
  expect(await lastQuery('page')).toEqual(search);
  await front.locator('ion-refresher').dispatchEvent('ionRefresh');
  await expect.poll(() => lastQuery('page')).toEqual({ ...search, keywords: '50% & #1' });
});

test('on a small phone, a search result shows the found word, even deep in a long text', async ({ phone, page }) => {
  await simulateSmallPhone(page);
  await phone.signIn('dispatcher');
  await phone.open('TraningRecordListPage');
  await expect(rows(phone).first()).toBeVisible();
  // The searched word starts at the 27th character, too far along for a narrow row that shows the
  // text from its beginning.
  const content = '全体教职工在多功能厅学习了各项制度，随后分组练习使用灭火器，最后清点器材';
  const result = { records: [{ id: 1, content, state: 1 }], current: 1, pages: 1 };
  // Queued after the first rows are visible, so that the search gets this answer and not the
  // initial load.
  await phone.answerNext({ path: '/v1/appapi/safetyRecordTrain/page', body: { code: 200, result } });
  await phone.front.getByRole('searchbox').fill('灭火器');
  await phone.front.getByRole('searchbox').press('Enter');
  // An exact match needs an element that holds nothing but the found word, and 90% of it must be
  // in view.
  await expect(phone.front.getByText('灭火器', { exact: true })).toBeInViewport({ ratio: 0.9 });
});

test('unfinished pinyin may be longer than the field allows', async ({ phone }) => {
  await phone.signIn('principal');
  await phone.open('WorkingMeetingAddPage');
  const place = phone.front.getByLabel('会议地点');
  // Leaves room for exactly two more characters, which 中国 fills.
  const start = '会'.repeat(Number(await place.getAttribute('maxlength')) - 2);
  await place.fill(start);
  // Text still being composed can't be produced with fill, so the keyboard is driven through the
  // DevTools protocol, which needs a Chromium browser.
  const keyboard = await phone.page.context().newCDPSession(phone.page);
  // Both steps exceed the two free places, with 5 and 8 letters. If the field cut them off, the
  // composition would break before 中国 is chosen.
  for (const text of ['zhong', 'zhongguo'])
    await keyboard.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length });
  await keyboard.send('Input.insertText', { text: '中国' });
  await expect(place).toHaveValue(`${start}中国`);
});
