/*
 * Follows dangers through their stages, from the report through dispatching and handling to
 * acceptance, on up to three phones that see each other's changes. Many steps deliberately act on
 * an outdated page: a colleague has moved the record on, a reply was lost, or a notification has
 * opened another record above the form. In these cases a form must not send an entry for a step
 * that is already over, yet the typed text must stay visible. Most steps need the state that the
 * previous step has given the record, so they can't be exchanged.
 */
import { expect, test } from './app.ts';
import {
  SIGNED_ELSEWHERE,
  attach,
  choosePeople,
  comment,
  completeRecord,
  expectChange,
  historyOf,
  pickDangerArea,
  recordVoice,
  select,
  submit,
  submitAfterChange,
  tapQuickly,
  tapSubmit,
  today,
} from './steps.ts';

const TEXT = '围墙边的配电箱没有上锁';

test('a danger with photos and a voice note is reported, dispatched, handled and accepted', async ({
  phone: teacher,
  phoneOf,
}) => {
  test.slow();
  const dispatcher = await phoneOf('dispatcher');
  const handler = await phoneOf('repairer');
  await dispatcher.open('DangerTodoPage');
  // Read before the report is sent, as the starting value. One new report must raise it to exactly
  // 5.
  await expect(dispatcher.front.getByRole('tab', { name: '待分派' })).toHaveText('待分派 4');

  await teacher.signIn('teacher');
  await teacher.open('DangerListPage');
  await teacher.tap('手动上报');
  await attach(teacher, 'a.png', 'b.png');
  await recordVoice(teacher);
  await expect(teacher.front.getByRole('button', { name: '播放语音' })).toBeVisible();
  await teacher.front.getByLabel('隐患文字描述').fill(TEXT);
  await pickDangerArea(teacher, '田径场');
  await submit(teacher);
  // A locator is evaluated anew at each use, so this one also finds the record later, under the
  // tab of completed dangers.
  const row = teacher.front.getByRole('button', { name: TEXT });
  await expect(row).toContainText('待分派');

  await handler.open('DangerTodoPage');
  await dispatcher.front.getByRole('tab', { name: '待分派' }).tap();
  await expect(dispatcher.front.getByRole('tab', { name: '待分派' })).toHaveText('待分派 5');
  // The callback chooses level and category for the dispatch. The teacher's page must show the
  // category again at the end.
  await completeRecord([dispatcher, handler], TEXT, async () => {
    await select(dispatcher, '隐患级别', '重大隐患');
    await select(dispatcher, '隐患类别', '其他不稳定因素');
  });

  await teacher.front.getByRole('tab', { name: '已完成' }).tap();
  await row.tap();
  await expect(teacher.front.getByRole('button', { name: /图片/ })).toHaveCount(2);
  await expect(teacher.front.getByRole('button', { name: '播放语音' })).toBeVisible();
  await expect(teacher.front.getByText('其他不稳定因素')).toBeVisible();
  // The order is checked as well as the content: one dispatch, three entries for handling and then
  // the acceptance.
  expect(await historyOf(teacher)).toEqual(['上报信息', '已分派', '已处理', '已处理', '已处理', '已验收']);

  // A quick second tap doesn't remove the like.
  await tapQuickly(teacher.front.getByRole('button', { name: '点赞' }));
  await expect(teacher.front.getByRole('button', { name: '点赞' })).toHaveText('1');
  // "各位" in GBK, the encoding of the list of blocked words.
  const blocked = Buffer.from('b8f7cebb', 'hex');
  // Served as raw GBK bytes, so the word is recognised only if the app decodes the list
  // accordingly. Each of its two characters then becomes an asterisk: 谢谢各位 turns into 谢谢**.
  await teacher.page.route('**/assets/words.txt', (route) => route.fulfill({ body: blocked }));
  // A refused comment can be sent again.
  await teacher.answerNext({ path: '/v1/danger/comment/create', body: { status: 500, message: '服务繁忙' } });
  await comment(teacher, '谢谢各位');
  await teacher.expectToast('服务繁忙');
  // The box keeps the text as it was typed, without asterisks, so that it can be sent again
  // unchanged.
  await expect(teacher.front.getByRole('textbox', { name: '评论' })).toHaveValue('谢谢各位');
  await teacher.tap('发表');
  await expect(teacher.front.locator('app-comments article')).toContainText('谢谢**');
  // A comment after the end of the session can still be copied.
  teacher.gateway.reset();
  await comment(teacher, '再次感谢');
  await teacher.expectToast(SIGNED_ELSEWHERE);
  await expect(teacher.front.getByRole('textbox', { name: '评论' })).toHaveValue('再次感谢');
});

test('a report appears in the list even if the user leaves the form while it is being sent', async ({ phone }) => {
  const { page, front } = phone;
  await phone.signIn('teacher');
  await phone.open('DangerListPage');
  await phone.tap('手动上报');
  await front.getByLabel('隐患文字描述').fill(TEXT);
  await pickDangerArea(phone, '田径场');
  // The delay keeps the report under way while the user leaves. The first "back" closes the cover,
  // and the second asks whether to leave the form.
  await phone.answerNext({ path: '/v1/danger/create', delay: 3000 });
  await phone.tap('提交');
  await expect(page.getByText('上报中')).toBeVisible();
  await phone.device('back');
  await phone.device('back');
  await phone.answer('确定');
  await expect(front.locator('h1')).toHaveText('隐患排查');
  // The record is created only after the form has closed, so the list can't rely on the form to
  // learn about it.
  await expect(front.getByRole('button', { name: TEXT })).toBeVisible();
});

test('a quick report completes a danger in one request; an opinion on an already accepted danger is refused', async ({
  phone,
  phoneOf,
}) => {
  const { front } = phone;
  await phone.signIn('dispatcher');
  await phone.open('DangerListPage');
  await phone.tap('快捷上报');
  await front.getByLabel('隐患文字描述').fill(TEXT);
  // The checks of an area are requested only once, unless the request fails.
  const [kitchen, track] = [27, 29].map((area) => `/v1/area/primary-area-${area}/categories`);
  // The first request for 田径场 is lost. Adding 后厨 asks for it again, which is why the checks of
  // both areas appear together.
  await phone.answerNext({ path: track!, drop: true });
  await pickDangerArea(phone, '田径场');
  await pickDangerArea(phone, '后厨');
  const checks = front.locator('app-area-checks');
  await expect(checks).toHaveText('检查内容:体育器材 场地地面 燃气安全 食品留样 防滑地面');
  await phone.tap('隐患区域');
  await front.getByRole('checkbox', { name: '后厨' }).uncheck();
  await phone.tap('确定');
  await expect(checks).toHaveText('检查内容:体育器材 场地地面');
  // One request for 后厨 and two for 田径场, the lost one included. Removing 后厨 needed no further
  // request, since the checks were already known.
  expect([await phone.requests(kitchen!), await phone.requests(track!)].map(({ length }) => length)).toEqual([1, 2]);
  await select(phone, '隐患级别', '一般隐患');
  await select(phone, '隐患类别', '校内安全隐患');
  await choosePeople(phone, '处理负责人', '吴建平');
  await choosePeople(phone, '验收人员', '陈志刚');
  // The first attempt is refused. Three quick taps then send the report only once.
  await phone.answerNext({ path: '/v1/danger/quick/create', body: { status: 1104 } });
  await phone.tap('提交');
  await phone.expectToast('您没有对应操作权限');
  for (let tap = 0; tap < 3; tap++) await phone.tap('提交');
  await phone.expectToast('提交成功');
  await phone.tap('筛选');
  // The end date is today and the record is from today too, so the filter has to include the whole
  // last day.
  await front.getByLabel('结束时间').fill(today());
  await phone.tap('搜索');
  await front.getByRole('tab', { name: '已完成' }).tap();
  await expect(front.getByRole('button', { name: TEXT })).toHaveCount(1);
  // One refused attempt plus one for the three quick taps. The single row found above shows that
  // no duplicate was created either.
  expect(await phone.requests('/v1/danger/quick/create')).toHaveLength(2);

  await phone.open('DangerDetailPage', { id: 'danger-4' });
  // The opinion is typed while the danger can still be accepted. The colleague then accepts it,
  // which makes this form outdated without a sign on the page.
  await front.getByLabel('验收意见').fill('雨天再看一次');
  const colleague = await phoneOf('supervisor');
  await colleague.open('DangerDetailQuickPage', { id: 'danger-4' });
  await submit(colleague);
  // The colleague has already accepted the danger, so the opinion isn't sent. The text stays visible.
  await phone.tap('提交');
  await expect(front.getByRole('tab', { name: '完成' })).toHaveAttribute('aria-selected', 'true');
  await expect(front.getByText('雨天再看一次')).toBeVisible();
});

test('if a colleague has already dispatched or handled a danger, a tapped notification shows the next form', async ({
  phone,
  phoneOf,
}) => {
  test.slow();
  const { front } = phone;
  const dispatcher = await phoneOf('dispatcher');
  const handler = await phoneOf('repairer');
  // The principal may dispatch dangers, and is chosen below as handler and acceptor.
  await phone.signIn('principal');
  // Opens the form for dispatching and leaves it open, so that it is outdated once the dispatcher
  // has sent the same step.
  await phone.open('DangerDetailPage', { id: 'danger-1' });
  await expect(front.getByRole('button', { name: '隐患级别' })).toBeVisible();
  await dispatcher.open('DangerDetailPage', { id: 'danger-1' });
  await select(dispatcher, '隐患级别', '重大隐患');
  await select(dispatcher, '隐患类别', '校内安全隐患');
  // Each call adds one person to those already chosen, as the combined names below confirm.
  for (const name of ['周明远', '吴建平']) await choosePeople(dispatcher, '处理负责人', name);
  await expect(dispatcher.front.getByRole('button', { name: '处理负责人' })).toContainText('周明远、吴建平');
  await choosePeople(dispatcher, '验收人员', '周明远');
  // The text ends with a space. It must still count as sent after the dispatch, so 未提交 stays
  // hidden below.
  await dispatcher.front.getByLabel('处理要求').fill('先关总阀 ');
  // The reply is lost. The dispatcher then sees the dispatch without a message about a colleague's step.
  await dispatcher.answerNext({ path: '/v1/danger/danger-1/dispatch', lose: true });
  await tapSubmit(dispatcher);
  await dispatcher.expectToast('网络连接失败，请重试');
  await dispatcher.tapNotification('danger', 'danger-1');
  await expect(dispatcher.front.getByText('等待周明远、吴建平处理')).toBeVisible();
  expect(await dispatcher.page.getByText('该上报已有新的进展').isVisible()).toBe(false);
  await expect(dispatcher.front.getByText('未提交')).toBeHidden();

  // The notification names the record that is already open. The form for dispatching must give way
  // to the one for handling, as this user is now one of the handlers.
  await phone.tapNotification('danger', 'danger-1');
  await front.getByLabel('处理补充说明').fill('总阀已关');

  await handler.open('DangerDetailPage', { id: 'danger-1' });
  await submit(handler);
  // The colleague has already handled the danger, so the note isn't sent. The text stays visible.
  await phone.tap(/^提交$/);
  await phone.expectToast('该上报已有新的进展，请查看');
  await expect(front.getByText('总阀已关')).toBeVisible();
  // With the button gone, the outdated note can't be sent a second time. The form for the
  // acceptance appears only after the next notification.
  await expect(front.getByRole('button', { name: /^提交$/ })).toBeHidden();
  await phone.tapNotification('danger', 'danger-1');
  await expect(front.getByLabel('验收意见')).toBeVisible();
});

test('a quick form is sent only after its user has seen what the handler wrote meanwhile', async ({
  phone,
  phoneOf,
}) => {
  const handler = await phoneOf('repairer');
  await phone.signIn('dispatcher');
  // Choosing 处理中 leaves the danger in the handling stage, so the handler can add a note twice and
  // the quick form remains usable.
  const handle = async (note: string) => {
    await handler.open('DangerDetailPage', { id: 'danger-2' });
    await handler.front.getByRole('radiogroup').getByText('处理中').tap();
    await handler.front.getByLabel('处理补充说明').fill(note);
    await submit(handler);
  };
  await phone.open('DangerDetailQuickPage', { id: 'danger-2' });
  await phone.front.getByLabel('处理补充说明').fill('柜子已搬开');
  await phone.front.getByLabel('验收意见').fill('可以正常使用');

  // Another record covers the form while the handler writes, so the change has to be noticed on
  // the way back.
  await phone.tapNotification('danger', 'danger-1');
  await phone.expectPage('DangerDetailPage', {});
  await handle('柜子太重，放学后再搬');
  await phone.device('back');
  await expectChange(phone, '柜子太重，放学后再搬');

  // This time the form stays in front with its lower part in view, and the handler's note is
  // further news that the user hasn't seen.
  await phone.front.getByLabel('验收意见').scrollIntoViewIfNeeded();
  await handle('柜子搬开了，柜门还打不开');
  await submitAfterChange(phone, '柜子搬开了，柜门还打不开');
  const sent = await phone.requests('/v1/danger/danger-2/deal');
  // Exactly one request goes to this address, and it carries the user's own note rather than the
  // handler's.
  expect(sent).toMatchObject([{ body: { processDescription: '柜子已搬开' } }]);
});

test('a list updates after any page above it has changed or added a record', async ({ phone }) => {
  const { front } = phone;
  await phone.signIn('dispatcher');
  await phone.open('DangerTodoPage');
  await front.getByRole('tab', { name: '待验收' }).tap();
  const row = front.getByRole('button', { name: '伸缩门轨道翘起' });
  await expect(row).toBeVisible();
  // The record is opened from a notification, not from its row, so the list has to learn of the
  // acceptance from a page it didn't open itself.
  await phone.tapNotification('danger', 'danger-4');
  await expect(front.getByLabel('验收意见')).toBeVisible();
  await submit(phone);
  await phone.expectPage('DangerTodoPage', {});
  await expect(row).toBeHidden();

  // The area comes with the page and is kept when the type of report changes, so no area needs to
  // be picked below.
  await phone.open('RepairReportPage', { area: { id: 'primary-area-27', name: '后厨' } });
  await phone.tap('上报应用类型');
  await phone.tap('隐患排查');
  await phone.expectPage('DangerReportPage', {});
  await phone.page.getByLabel('隐患文字描述').fill(TEXT);
  await phone.tap(/^提交$/);
  await phone.expectPage('DangerListPage', {});
  await expect(front.getByRole('button', { name: TEXT })).toBeVisible();
});

test('when the user returns from a danger’s history, the danger’s form and comments are up to date', async ({
  phone,
}) => {
  const { front } = phone;
  await phone.signIn('dispatcher');
  // A dispatcher sees that a danger was taken back.
  const { rows } = await phone.page.evaluate(async () => {
    // Asks through the app's own connection for a single record that was taken back, since the
    // test knows no fixed id for one.
    const { api } = await service('account');
    const filters = [{ name: 'state', op: '=', value: 'CANCELED' }];
    return (await api.module('danger_url', '/v1/danger/search', { page: 0, size: 1, filters })).data;
  });
  await phone.open('DangerDetailPage', { id: rows[0].id });
  await expect(front.getByText('已撤销')).toBeVisible();

  await phone.open('DangerDetailQuickPage', { id: 'danger-2' });
  await front.locator('app-comments').scrollIntoViewIfNeeded();
  await expect(front.locator('app-comments article')).toHaveCount(1);
  await phone.open('DangerHistoryPage', { id: 'danger-2' });
  // Both replies are prepared only after the history has opened. Earlier, the form itself could
  // have used them up; now they are read on the way back and bring an empty list of comments and a
  // handled danger.
  await phone.answerNext({ path: '/v1/danger/comment/danger-2/read', body: { status: 0, data: { children: [] } } });
  const handled = { id: 'danger-2', state: 'RESOLVED' };
  await phone.answerNext({ path: '/v1/danger/danger-2/read', body: { status: 0, data: handled } });
  await phone.device('back');
  await expect(front.getByLabel('验收意见')).toBeVisible();
  await expect(front.locator('app-comments article')).toHaveCount(0);
  // Only users who have begun to fill in the form need a message about the new step.
  expect(await phone.page.getByText('该上报已有新的进展').isVisible()).toBe(false);
});

test('a comment goes to the school of its danger, even after a notification opened a danger of another school', async ({
  phone,
}) => {
  const { front } = phone;
  await phone.signIn('supervisor');
  await phone.tab('应用');
  // Scanning an area opens its open records, or a report form if there are none.
  await phone.scan('quillon:area:primary-area-3', /扫/);
  // This area has no open records, so the form opens with its name already filled in.
  await expect(front.getByRole('button', { name: '隐患区域' })).toContainText('101教室');
  await phone.device('back');

  await phone.scan('quillon:area:primary-area-27', /扫/);
  await phone.expectPage('UserTaskPage', {});
  await front.getByText('燃气软管老化开裂').tap();
  await expect(front.getByRole('button', { name: '隐患级别' })).toBeVisible();
  // On Android, the content of a notification arrives as JSON text.
  const notice = { dataType: 'APP', appBundleId: 'danger', recordId: 'danger-12', domain: 'middle' };
  await phone.device('push', 'notificationOpened', JSON.stringify(notice));
  await expect(front.getByText('窗户限位器失灵')).toBeVisible();
  await phone.device('back');
  await expect(front.getByText('燃气软管老化开裂')).toBeVisible();
  // The comment only succeeds if it is sent to the school of the record.
  await comment(phone, '先关总阀');
  await expect(front.locator('app-comments article')).toContainText('先关总阀');
});

test('an entered phone number loses its country code, and a twelfth digit can’t be typed', async ({ phone }) => {
  const { front, page } = phone;
  await phone.signIn('principal');
  await phone.open('DangerReportPage');
  const number = front.getByLabel('联系方式');
  await number.selectText();
  // insertText enters the whole text at once, as pasting does, while type below sends it key by
  // key. Both must lead to the same eleven digits.
  await page.keyboard.insertText('+86 138 0000 0002');
  await expect(number).toHaveValue('13800000002');
  await number.selectText();
  await page.keyboard.type('+8613800000002');
  await expect(number).toHaveValue('13800000002');
  // Places the cursor behind the first digit. Another digit there would make twelve, so it is
  // refused and none of the later digits is pushed out.
  await number.press('Home');
  await number.press('ArrowRight');
  await page.keyboard.type('9');
  await expect(number).toHaveValue('13800000002');
  // Deletes the 3 behind the cursor, which makes room for one digit. The x is ignored and the 5
  // takes the free place, giving 15800000002. This also shows that the refused 9 didn't move the
  // cursor.
  await number.press('Delete');
  await page.keyboard.type('x5');
  await expect(number).toHaveValue('15800000002');
});
