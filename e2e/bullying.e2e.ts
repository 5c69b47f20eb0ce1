/*
 * Follows reports of bullying between the phones of a parent, dispatchers and a principal, from
 * the first report to its settlement or withdrawal. Each role acts on its own phone, and the
 * others must then see the new state or be told that the report has changed. A report is
 * dispatched before it can be settled, and a returned one is corrected and goes through both steps
 * again. Besides the screen, the tests check the requests sent, because some mistakes would show
 * only there.
 */
import { expect, test, type Phone } from './app.ts';
import { choosePeople, expectChange, pickOneArea, recordVoice, revoke, submit, submitAfterChange } from './steps.ts';

const STORY = '孩子在操场被三个同学推倒，饭卡被抢走';
const REPORTS = '/v1/app/bullyReport';

test('a reporter sees how a report is returned, corrected and settled', async ({ phone: parent, phoneOf }) => {
  // Three phones take turns here, so the test gets three times the usual time limit.
  test.slow();
  const dispatcher = await phoneOf('dispatcher');
  const principal = await phoneOf('principal');
  // Needs the list of tasks to be open on the dispatcher's phone and returns to it at the end, so
  // it can be called again for the corrected report.
  const dispatch = async (text: string) => {
    await dispatcher.front.getByRole('tab', { name: '待分派' }).tap();
    await dispatcher.tap(text);
    await choosePeople(dispatcher, '化解负责人', '周明远');
    await choosePeople(dispatcher, '化解协办人', '郑国栋');
    await dispatcher.front.getByLabel('化解欺凌建议').fill('先联系双方家长');
    await submit(dispatcher);
    await dispatcher.expectPage('BullyingTodoPage', {});
  };
  // Checks that the advice and the assistant entered by the dispatcher have arrived before it
  // records an outcome. Like the function above, it starts and ends at the list of tasks.
  const settle = async (text: string, outcome: string, account: string) => {
    await principal.front.getByRole('tab', { name: '待化解' }).tap();
    await principal.tap(text);
    await expect(principal.front.getByText('先联系双方家长')).toBeVisible();
    await expect(principal.front.getByRole('button', { name: '呼叫郑国栋' })).toBeVisible();
    await principal.front.getByText(outcome, { exact: true }).tap();
    await principal.front.getByLabel('情况说明').fill(account);
    await submit(principal);
    await principal.expectPage('BullyingTodoPage', {});
  };

  await parent.signIn('parent');
  await parent.open('BullyingPage');
  await parent.tap('手动上报');
  await pickOneArea(parent, '欺凌区域', '田径场');
  await parent.front.getByLabel('欺凌文字描述').fill(STORY);
  await recordVoice(parent);
  await expect(parent.front.getByRole('button', { name: '播放语音' })).toBeVisible();
  await parent.tap('确定提交');
  await parent.expectToast('提交成功');
  // The text is the beginning of the corrected report too, so this locator finds the same row
  // before and after the correction.
  const row = parent.front.getByRole('button', { name: STORY });
  await expect(row).toContainText('未查看');

  await dispatcher.open('BullyingTodoPage');
  // The new report joins one that was already waiting.
  await expect(dispatcher.front.getByRole('tab', { name: '待分派' })).toHaveText('待分派 2');
  await dispatch(STORY);
  // Selects the tab again before reading the state, as this list was open while the other phone
  // made the change.
  await parent.front.getByRole('tab', { name: '全部' }).tap();
  await expect(row).toContainText('已查看');

  await principal.open('BullyingTodoPage');
  await settle(STORY, '退回', '请补充是哪几位同学');
  await parent.front.getByRole('tab', { name: '全部' }).tap();
  await expect(row).toContainText('退回');
  await row.tap();
  await expect(parent.front.getByText('请补充是哪几位同学')).toBeVisible();
  await parent.tap('修改上报');
  // The voice message must survive the correction, though only the text is edited.
  await expect(parent.front.getByRole('button', { name: '播放语音' })).toBeVisible();
  await parent.front.getByLabel('欺凌文字描述').fill(`${STORY}，是五年级2班的`);
  // An incomplete number isn't kept as a contact, so the details below say that none was given.
  await parent.front.getByLabel('联系方式').fill('+8');
  await parent.tap('确定提交');
  await parent.expectToast('提交成功');
  await parent.expectPage('BullyingDetailPage', { manage: false });
  await expect(parent.front.getByText('五年级2班')).toBeVisible();
  await expect(parent.front.getByText('未填写联系方式')).toBeVisible();
  await parent.device('back');

  // Uses words found only in the corrected text, which proves that the dispatcher sees the new
  // version.
  await dispatch('五年级2班');
  await settle('五年级2班', '已化解', '饭卡已归还，三人当面道歉');
  await parent.front.getByRole('tab', { name: '全部' }).tap();
  await expect(row).toContainText('已化解');

  // The service replaces the whole report, so the request must repeat even fields that the app doesn't use.
  const last = (await parent.requests(`${REPORTS}/dealwith`)).at(-1)?.body;
  expect(last).toMatchObject({ checkView: true, updateTime: null, anonymous: false, state: 'COMPLETED' });
  expect(last.proccess).toMatchObject({ processState: 'DEFUSE', defuseId: 'primary-principal' });
  expect(last.serialNo).toMatch(/^QL/);
  expect(last.voidUrl).toContain('http');
});

test('a report corrected or dispatched on one phone can’t be dispatched or corrected on another, which shows the change', async ({
  phone: parent,
  phoneOf,
}) => {
  const { front, page } = parent;
  // Fills in the correction without sending it, so that a test can let another phone act in
  // between.
  const correct = async (text: string) => {
    await parent.tap('修改上报');
    await front.getByLabel('欺凌文字描述').fill(text);
  };
  await parent.signIn('parent');
  await parent.open('BullyingPage');
  await parent.tap('孩子放学后');
  // Only a visit by a dispatcher marks the report as viewed.
  expect(await parent.requests(`${REPORTS}/updateCheck/bullying-1`)).toEqual([]);

  const dispatcher = await phoneOf('dispatcher');
  const colleague = await phoneOf('supervisor');
  // Both dispatchers fill in their forms before the parent corrects the report. Their forms are
  // then based on an outdated version, which is the conflict to be tested.
  for (const [one, advice] of [
    [colleague, '先联系双方家长'],
    [dispatcher, '今天放学前找到两名同学'],
  ] as const) {
    await one.open('BullyingDetailPage', { id: 'bullying-1', manage: true });
    await choosePeople(one, '化解负责人', '郑国栋', '周明远');
    await one.front.getByLabel('化解欺凌建议').fill(advice);
  }
  // A failed request must leave the form as it is, because the same form is used again after the
  // correction.
  await dispatcher.answerNext({ path: `${REPORTS}/dispatch`, body: { code: 1002 } });
  await dispatcher.tap('提交');
  await dispatcher.expectToast('抱歉：接口访问失败');

  await correct('孩子放学后被堵住，对方带了刀，请报警');
  await parent.tap('确定提交');
  await parent.expectToast('提交成功');
  await parent.expectPage('BullyingDetailPage', {});
  // Opens a second correction and leaves it unsent, while the report is dispatched on the other
  // phone.
  await correct(STORY);

  await colleague.tapNotification('bullying', 'bullying-1');
  await expectChange(colleague, '对方带了刀，请报警');
  // The dispatcher sees the corrected text first and can then submit. From this point the parent's
  // open correction is the outdated one.
  await submitAfterChange(dispatcher, '对方带了刀，请报警');
  // The colleague's text isn't sent, but stays visible.
  await colleague.tap('提交');
  await expect(colleague.front.getByText('先联系双方家长')).toBeVisible();

  await parent.tap('确定提交');
  await expect(page.getByText('该上报已有新的进展，请查看')).toBeVisible();
  // Closing the message with the back key keeps the text in the form, so nothing the parent wrote
  // is lost.
  await parent.device('back');
  await expect(front.getByLabel('欺凌文字描述')).toHaveValue(STORY);
  await parent.tap('确定提交');
  await parent.answer('查看');
  await parent.expectPage('BullyingDetailPage', {});
  await expect(front.getByRole('button', { name: '修改上报' })).toBeHidden();
  // The text of the late correction stays visible, too.
  await expect(front.getByText(STORY)).toBeVisible();
  await parent.device('back');
  await expect(front.getByRole('button', { name: '孩子放学后' })).toContainText('已查看');
  await expect(front.getByRole('button', { name: '撤销上报' })).toBeHidden();
  // The parent tapped the button three times, but only the first correction was sent. The two late
  // attempts were stopped before this request.
  expect(await parent.requests(REPORTS)).toHaveLength(1);
});

test('reports are found, exported, discussed and taken back', async ({ phone }) => {
  const { front } = phone;
  await phone.signIn('dispatcher');
  await phone.open('BullyingPage');
  const rows = front.getByRole('button', { name: /上报人/ });
  await expect(rows).toHaveCount(5);
  await phone.tap('筛选');
  // The ampersand separates parameters in a query. If it weren't encoded, the service would
  // receive the keyword without it, and the comparison below would fail.
  await front.getByLabel('关键字').fill('作业本&');
  await phone.tap('上报区域');
  await front.getByRole('searchbox').fill('图书馆');
  await phone.tap('选择图书馆');
  await phone.tap('导出Excel');
  await phone.answer('导出');
  await phone.expectToast('导出成功，可在我的下载中查看');
  // The URL constructor needs a base for an address without a host. The base has no influence on
  // the parameters that are compared.
  const exported = new URL((await phone.requests(`${REPORTS}/exportExcel`))[0]!.url, 'http://localhost');
  // Compares pairs in a list rather than an object, so the order of the parameters and the empty
  // ones count as well.
  expect([...exported.searchParams].slice(0, 5)).toEqual([
    ['description', '作业本&'],
    ['startTime', ''],
    ['endTime', ''],
    ['regionId', expect.stringMatching(/^primary-area-/)],
    ['reportSource', ''],
  ]);
  await front.getByLabel('关键字').fill('作业本');
  await phone.tap('搜索');
  await expect(rows).toHaveCount(1);
  await phone.tap('筛选');
  // The filter is opened again to show that the chosen area is still set after the search.
  await expect(front.getByRole('button', { name: '上报区域' })).toContainText('图书馆');
  await phone.device('back');

  await rows.tap();
  await phone.tap('点赞 0');
  await expect(front.getByRole('button', { name: '点赞 1' })).toBeVisible();
  for (const [button, text] of [
    ['写评论', '不要再提跳楼，跳楼不是玩笑'],
    ['回复', '已经提醒'],
  ] as const) {
    await phone.tap(button);
    await front.getByRole('textbox').fill(text);
    await phone.tap('发表');
  }
  // Both occurrences of the masked word must be replaced, not just the first.
  await expect(front.getByRole('article').last()).toContainText('不要再提**，**不是玩笑');
  const answer = front.getByRole('article').last().locator('.answer', { hasText: '已经提醒' });
  // Likes the comment, takes the like back and likes it again. A count of zero is shown as no text
  // rather than as 0.
  for (const count of ['1', '', '1']) {
    await answer.getByRole('button', { name: '赞这条评论' }).tap();
    await expect(answer.getByRole('button')).toHaveText(count);
  }
  await phone.device('back');

  await phone.tap('重置');
  // The filter has to be reset first, as the report to be taken back might not be among the
  // results.
  await revoke(phone);
  await expect(front.getByRole('button', { name: '撤销上报' })).toHaveCount(0);
  expect((await phone.requests(`${REPORTS}/reback`))[0]!.body).toMatchObject({
    state: 'CANCELED',
    updateTime: null,
    anonymous: false,
    proccess: { reportId: 'bullying-1', recordState: 'CANCELED' },
  });

  // If the list is refused, its page closes.
  await phone.answerNext({ path: `${REPORTS}/appPage`, body: { code: 1004 } });
  await front.getByRole('tab', { name: '已化解' }).tap();
  await expect(front.getByText('抱歉：您无权限访问')).toBeVisible();
  await phone.expectPage('MessagePage', {});
});

test('scanning an area begins a report there, and the list switches to the area’s school', async ({
  phone,
  phoneOf,
}) => {
  const { front } = phone;
  // Opens the list anew for each scan, so that every code is read from the same starting point.
  const scan = async (on: Phone, area: string) => {
    await on.open('BullyingPage');
    await on.scan(`quillon:area:${area}`, '扫码上报');
  };
  await phone.signIn('supervisor');
  await scan(phone, 'primary-area-32');
  await phone.answer('确认', '该区域暂不支持欺凌扫码上报');
  await scan(phone, 'middle-area-3');
  // The area is already filled in from the code, so the user doesn't have to choose it.
  await expect(front.getByRole('button', { name: '欺凌区域' })).not.toContainText('请选择');
  await phone.device('back');
  // Matching against a list with one text also demands exactly one row. The supervisor now sees
  // the reports of the school whose area was scanned.
  await expect(front.getByRole('button', { name: /上报人/ })).toContainText(['班级群里有人发同学的丑照']);

  const police = await phoneOf('police');
  // Uses an area of the first school on a phone whose user may not report, so the scan ends with a
  // message instead of a form.
  await scan(police, 'primary-area-3');
  await expect(police.page.getByText('抱歉，您无权限上报欺凌情况')).toBeVisible();
});
