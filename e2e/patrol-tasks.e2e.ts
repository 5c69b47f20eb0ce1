/*
 * Plays through patrols from opening to submission, including lost connections, several members at
 * work and pages left too early. The usual path is to open a patrol, switch failed items off and
 * describe them, and then submit from the result page. Leaving earlier can save a draft through
 * "temp/save", while "check" submits the patrol. `answerNext` replaces or disturbs single replies,
 * and `requests` shows what was really sent, which matters wherever something must be sent once or
 * not at all.
 */
import { expect, test, type Phone } from './app.ts';
import { attach, choosePeople, pickOneArea, tapQuickly } from './steps.ts';

/**
 * Expects an item that still counts as passed, because the tap only toggles the switch. The text
 * goes into the first matching field of the page, so this fits only while no other failed item
 * stands above the given one.
 */
async function failItem({ front }: Phone, item: string, text: string, field = '隐患描述'): Promise<void> {
  await front.getByRole('switch', { name: item }).first().tap();
  await front.getByRole('textbox', { name: field }).first().fill(text);
}

/**
 * Must be called on the result page. The answer to the message also confirms that the submission
 * succeeded.
 */
async function submitCheck(phone: Phone): Promise<void> {
  await phone.tap('确认提交');
  await phone.answer('确认', '巡查完成');
}

test('problems that several members find on a patrol are reported as dangers', async ({ phone, phoneOf }) => {
  // Triples the time limit, since three phones take part in this test.
  test.slow();
  const { front, page } = phone;
  const dispatcher = await phoneOf('dispatcher');
  const teacher = await phoneOf('teacher');
  await phone.signIn('guard');
  await phone.open('PatrolTodoPage');
  await phone.tap('每日校园巡查');
  await expect(front.getByText('负责人：赵铁山')).toBeVisible();

  await dispatcher.open('PatrolDetailPage', { id: 'patrol-1-2-1' });
  // The dispatcher can look at the patrol but isn't a member yet, so nothing can be edited.
  await expect(dispatcher.front.getByRole('switch').first()).toBeDisabled();
  // The names become the complete list of members and aren't added to it. The second call names
  // only one person and so removes the dispatcher.
  const chooseMembers = async (...names: string[]) => {
    await dispatcher.tap('编辑');
    await choosePeople(dispatcher, '巡查人员', ...names);
    await dispatcher.tap('保存');
  };
  await chooseMembers('陈志刚', '林晓燕');
  await expect(dispatcher.front.getByRole('switch').first()).toBeEnabled();

  await teacher.open('PatrolDetailPage', { id: 'patrol-1-2-1' });
  await failItem(teacher, '场地地面通过', '跑道翘边');
  await teacher.device('back');
  await teacher.answer('保存');
  await expect(teacher.front.getByRole('tablist')).toBeVisible();

  // The dispatcher's phone hasn't loaded the problem that the teacher saved. Saving on the dispatcher's phone must not
  // delete this problem.
  await failItem(dispatcher, '消防设施通过', '消火栓被挡');
  // This adds a text to an item that the teacher has failed but that still looks passed on this
  // phone. The danger must later contain both texts, as "已围起来；跑道翘边".
  await dispatcher.front.locator('app-answer-row', { hasText: '场地地面' }).getByText('补充描述').tap();
  await dispatcher.front.getByRole('textbox', { name: '巡查情况描述' }).fill('已围起来');
  // The dispatcher gives up the membership while a problem is still unsaved. The app therefore
  // asks whether to save before the page becomes read-only.
  await chooseMembers('林晓燕');
  await expect(dispatcher.page.getByText('您只能查看该任务')).toBeVisible();
  // Keeps the save running long enough to leave the page in the middle of it.
  await dispatcher.answerNext({ path: '/v1/patrol/patrol-1-2-1/temp/save', delay: 1500 });
  await dispatcher.answer('保存');
  await expect(dispatcher.page.getByText('保存中').last()).toBeVisible();
  // The members are changed, although the dispatcher leaves the page during the requests.
  await dispatcher.device('back');
  await dispatcher.device('back');
  await dispatcher.answer('确定');
  await dispatcher.expectPage('MessagePage', {});
  const changes = async () => (await dispatcher.requests('/v1/patrol/patrol-1-2-1/member/update')).length;
  // The first change was made at the beginning of the test. The second is sent only after the
  // delayed save, so it has to be polled.
  await expect.poll(changes).toBe(2);
  await dispatcher.open('PatrolDetailPage', { id: 'patrol-1-2-1' });
  await expect(dispatcher.front.getByText('巡查人员：林晓燕')).toBeVisible();
  await expect(dispatcher.front.getByRole('switch').first()).toBeDisabled();
  // The same item occurs in more than one area, hence `first`.
  await front.getByRole('switch', { name: '值班值守通过' }).first().tap();
  await attach(phone, '岗亭.png');
  await phone.tap('巡查结果');
  // A failed item without a description blocks the way to the result page.
  await phone.answer('确定', '请填写隐患描述');
  await front.getByRole('textbox', { name: '隐患描述' }).fill('岗亭没有人');
  // An area can't pass before all its items have passed.
  const gate = front.getByRole('switch', { name: '南大门通过' });
  await gate.tap();
  await phone.expectToast('有检查项目未通过');
  await expect(gate).not.toBeChecked();

  await phone.tap('巡查结果');
  await phone.tap('查看不通过项');
  // The text can still be changed from the result page. The new wording, not the first one, must
  // appear among the dangers below.
  await front.getByRole('textbox', { name: '隐患描述' }).fill('岗亭里没有人');
  await phone.device('back');
  await phone.answer('是');
  await phone.tap('添加其他问题');
  await front.getByRole('textbox', { name: '隐患描述' }).fill('路灯不亮');
  await attach(phone, '路灯.png');
  // The old message has to vanish first, or the check after the tap could see it instead of the
  // new one.
  await expect(page.getByRole('status')).toBeHidden();
  await phone.tap('确认提交');
  // A further problem belongs to no item, so its area isn't known and must be chosen by hand.
  await phone.expectToast('请填写隐患描述和隐患区域');
  await pickOneArea(phone, '隐患区域', '配电房');
  await submitCheck(phone);
  await phone.expectPage('PatrolTodoPage', {});
  await expect(front.getByRole('button', { name: '每日校园巡查' })).toBeHidden();

  await dispatcher.open('DangerListPage');
  await dispatcher.front.getByRole('tab', { name: '全校隐患' }).tap();
  // One danger from each source: the guard's item, the dispatcher's item, the item described by
  // two members, and the additional problem.
  for (const found of ['岗亭里没有人', '消火栓被挡', '已围起来；跑道翘边', '路灯不亮']) {
    await expect(dispatcher.front.getByRole('button', { name: found })).toBeVisible();
  }
  await expect(dispatcher.front.getByRole('button', { name: '路灯不亮' }).locator('img')).toBeVisible();
  await dispatcher.tap('岗亭里没有人');
  await dispatcher.front.getByRole('tab', { name: '上报' }).tap();
  await expect(dispatcher.front.getByRole('button', { name: '图片1' })).toBeVisible();
  // The submitted patrol must also keep the teacher's text, although it was neither entered nor
  // loaded on the dispatcher's phone when that phone saved.
  await dispatcher.open('PatrolListPage', { type: 'day', activeState: 'CHECKED', school: true });
  await dispatcher.front.getByRole('button', { name: '每日校园巡查' }).first().tap();
  await expect(dispatcher.front.getByText('跑道翘边')).toBeVisible();
});

test('a problem and its photo are kept after failed uploads, failed saves and leaving the page', async ({ phone }) => {
  const { front, page } = phone;
  let lost = true;
  // `lost` is read anew for each request, so setting it to false later repairs the uploads without
  // a change to the route.
  await page.route('**/storage/public/png/**', (route) => (lost ? route.abort() : route.continue()));
  await phone.signIn('guard');
  // An empty reply counts as a failure. Otherwise, the patrol would seem to have no items and could be submitted.
  await phone.answerNext({ path: '/v1/patrol/patrol-1-2-1/area', body: { status: 0 } });
  await phone.open('PatrolDetailPage', { id: 'patrol-1-2-1' });
  // This button appears because the reply was unusable. The second request gets the real items.
  await phone.tap('重新加载');
  await failItem(phone, '值班值守通过', '岗亭没有人');
  await attach(phone, '岗亭.png');
  const photo = front.getByRole('button', { name: '图片1', exact: true });
  await expect(photo).toHaveText('上传失败');
  await expect(page.getByRole('status')).toBeHidden();
  // Closes the area and hides the photo with it. The pattern is exact, because other names contain
  // "南大门", too.
  await phone.tap(/^南大门$/);
  await expect(photo).toBeHidden();
  // Instead of opening the result, the button "巡查结果" expands the area that contains the failed photo.
  await phone.tap('巡查结果');
  await phone.expectToast('有附件未上传成功，请重试或删除');
  lost = false;
  // A tap on a failed photo uploads it again. The empty text afterwards means that no error is
  // shown on it any more.
  await photo.tap();
  await expect(photo).toHaveText('');

  const leave = async (answer: string) => {
    await phone.device('back');
    await phone.answer(answer, '是否保存已完成项');
  };
  await expect(page.getByRole('status')).toBeHidden();
  await phone.answerNext({ path: '/v1/patrol/patrol-1-2-1/temp/save', drop: true });
  await leave('保存');
  await phone.expectToast('网络连接失败，请重试');
  // After the failed save, the page must still be open and editable. The changed text shows below
  // that the second save sends the latest state.
  await front.getByRole('textbox', { name: '隐患描述' }).fill('岗亭一直没有人');
  await phone.answerNext({ path: '/v1/patrol/patrol-1-2-1/temp/save', delay: 1000 });
  await leave('保存');
  await expect(page.getByText('保存中', { exact: true })).toBeVisible();
  // Removes the cover while the save is still running, which makes the page underneath reachable.
  await phone.device('back');
  // The fields are disabled, because new text would be lost. The page still scrolls.
  await expect(front.locator('ion-content > *').first()).toHaveJSProperty('inert', true);
  await expect(front.locator('ion-content')).toHaveJSProperty('inert', false);
  await phone.expectPage('MessagePage', {});
  // The patrol is loaded again, so text and photo now come from the saved draft.
  await phone.open('PatrolDetailPage', { id: 'patrol-1-2-1' });
  await expect(front.getByRole('textbox', { name: '隐患描述' })).toHaveValue('岗亭一直没有人');
  await expect(photo).toBeVisible();

  // If the draft can't be saved, the patrol isn't submitted.
  await phone.tap('巡查结果');
  await front.getByRole('textbox', { name: '巡查建议' }).fill('加一个人');
  await phone.answerNext({ path: '/v1/patrol/patrol-1-2-1/temp/save', body: { status: 500, message: '服务繁忙' } });
  await expect(page.getByRole('status')).toBeHidden();
  await phone.tap('确认提交');
  await phone.expectToast('服务繁忙');
  // Submitting saves the draft first and goes on only if that has worked.
  expect(await phone.requests('/v1/patrol/patrol-1-2-1/check')).toHaveLength(0);
  // The first press returns from the result page to the patrol, and the second asks whether to
  // leave. The third closes the question without leaving, so the suggestion must still be there.
  await phone.device('back');
  await phone.device('back');
  await expect(page.getByText('其他问题和巡查建议不会保存')).toBeVisible();
  await phone.device('back');
  await phone.tap('巡查结果');
  await expect(front.getByRole('textbox', { name: '巡查建议' })).toHaveValue('加一个人');
  await tapQuickly(front.getByRole('button', { name: '确认提交' }), 3);
  await expect(page.getByText('巡查完成')).toBeVisible();
  // The back key works like the message's button.
  await phone.device('back');
  await expect(front.getByText('我的待办')).toBeVisible();
  // Three quick taps may submit the patrol only once.
  expect(await phone.requests('/v1/patrol/patrol-1-2-1/check')).toHaveLength(1);
});

test('the list of a patrol can be scrolled to the last item even if all items have failed', async ({ phone }) => {
  const { front } = phone;
  await phone.signIn('guard');
  // Each entry has an area of its own and a description, so the list shows 60 failed areas, each
  // with its text.
  const data = Array.from({ length: 60 }, (_, index) => ({
    id: `entry-${index}`,
    areaId: `area-${index}`,
    name: `${index}号教室`,
    passed: false,
    dangerText: { description: `灯${index}坏了` },
  }));
  await phone.answerNext({ path: '/v1/patrol/patrol-1-2-1/area', body: { status: 0, data } });
  await phone.open('PatrolDetailPage', { id: 'patrol-1-2-1' });
  await expect(front.getByText('0号教室', { exact: true })).toBeVisible();
  await front.locator('ion-content').evaluate((content) => (content as HTMLIonContentElement).scrollToBottom());
  await expect(front.getByText('59号教室', { exact: true })).toBeInViewport();
});

test('if a patrol was submitted meanwhile, problems entered on this phone aren’t sent, but stay visible', async ({
  phone,
}) => {
  const { front } = phone;
  await phone.signIn('guard');
  await phone.open('PatrolDetailPage', { id: 'patrol-1-2-1' });
  await failItem(phone, '场地地面通过', '地面塌陷');
  await phone.tap('巡查结果');
  const submitted = { path: '/v1/patrol/patrol-1-2-1/read', body: { status: 0, data: { state: 'CHECKED' } } };
  // Set only now, after the patrol has opened normally. To the app, it looks as if another member
  // had submitted it in the meantime.
  await phone.answerNext(submitted);
  await phone.tap('确认提交');
  await phone.answer('确定', '未上报的问题请另行上报');
  await phone.device('back');
  // The problem wasn't sent, so the user must still be able to read it and report it elsewhere.
  await expect(front.getByRole('textbox', { name: '隐患描述' })).toHaveValue('地面塌陷');
  await phone.device('back');
  await phone.answer('确定');
  await phone.expectPage('MessagePage', {});
  expect(await phone.requests('/v1/patrol/patrol-1-2-1/check')).toHaveLength(0);
});

test('a tapped notification updates the open patrol, but keeps unsaved problems', async ({ phone }) => {
  const { front } = phone;
  const findings = front.getByRole('textbox', { name: '隐患描述' });
  // Prepares the next reply with two rooms. The texts belong to the rooms by position, and a
  // missing or empty text means passed: ('', '灯不亮') fails only "102教室", and no arguments let both
  // pass.
  const answerWithFindings = (...texts: string[]) => {
    const data = ['101教室', '102教室'].map((name, at) => {
      return { id: name, areaId: name, name, passed: !texts[at], dangerText: { description: texts[at] } };
    });
    return phone.answerNext({ path: '/v1/patrol/patrol-1-2-1/area', body: { status: 0, data } });
  };
  await phone.signIn('guard');
  await answerWithFindings();
  await phone.open('PatrolDetailPage', { id: 'patrol-1-2-1' });
  // Makes sure that the first prepared reply has been used before the second one is set.
  await expect(front.getByRole('switch')).toHaveCount(2);
  await answerWithFindings('', '灯不亮');
  await phone.tapNotification('patrol', 'patrol-1-2-1');
  await expect(findings).toHaveValue('灯不亮');

  await front.getByRole('switch', { name: '101教室通过' }).tap();
  // One field belongs to "101教室", just switched off here, and one to "102教室", whose text came from
  // the server.
  await expect(findings).toHaveCount(2);
  await findings.first().fill('门锁坏了');
  await answerWithFindings();
  await phone.tapNotification('patrol', 'patrol-1-2-1');
  // The server now reports both rooms as passed. The text of "102教室" was never changed on this
  // phone and disappears, while the unsaved one of "101教室" stays.
  await expect(findings).toHaveCount(1);
  await expect(findings).toHaveValue('门锁坏了');
});

test('after lost replies, a withdrawn problem isn’t reported, and the patrol is submitted once', async ({ phone }) => {
  const { front, page } = phone;
  // Gives the reported areas of each submission, so its length is also the number of submissions.
  const checks = async () => (await phone.requests('/v1/patrol/patrol-1-2-1/check')).map(({ body }) => body.areaList);
  await phone.signIn('guard');
  await phone.open('PatrolDetailPage', { id: 'patrol-1-2-1' });
  await failItem(phone, '值班值守通过', '岗亭没有人');
  // With `lose`, the server carries out the request, but the phone never gets the reply. With
  // `drop` in the other tests, the phone sees the same network error.
  await phone.answerNext({ path: '/v1/patrol/patrol-1-2-1/temp/save', lose: true });
  await phone.device('back');
  await phone.answer('保存');
  await phone.expectToast('网络连接失败，请重试');
  // Switches the item back to passed. The server's draft still contains the problem, because the
  // save did arrive.
  await front.getByRole('switch', { name: '值班值守通过' }).first().tap();

  await phone.tap('巡查结果');
  await phone.answerNext({ path: '/v1/patrol/patrol-1-2-1/check', lose: true });
  await phone.tap('确认提交');
  // One submission with an empty list: the withdrawn problem must not come back from the draft.
  await expect.poll(checks).toEqual([[]]);
  await phone.expectToast('网络连接失败，请重试');
  await front.getByRole('textbox', { name: '巡查建议' }).fill('加一个人');
  await phone.tap('确认提交');
  // Before sending again, the app notices that the patrol is already submitted. The suggestion
  // entered in between is therefore not sent, and the number of submissions stays at one.
  await expect(page.getByText('此次巡查已提交成功，之后的修改不能再提交')).toBeVisible();
  expect(await checks()).toHaveLength(1);
});

test('a device is found by its code and reported as broken', async ({ phone }) => {
  const { front, page } = phone;
  await phone.signIn('repairer');
  // The patrol opens although one of its entries has no devices.
  await phone.answerNext({ path: '/v1/patrol/device/patrol-3-2-1.1/item', body: { status: 0, data: '' } });
  await phone.open('PatrolDetailPage', { id: 'patrol-3-2-1' });
  await expect(front.getByRole('button', { name: '干粉灭火器 综合楼 一楼' })).toBeVisible();
  await phone.tap('干粉灭火器 门卫室');
  const deviceSwitch = front.getByRole('switch');
  // The code of an area, not of a device. The code after it belongs to a device, but of another
  // kind than the open entry.
  await phone.scan('quillon:area:primary-area-3');
  await expect(page.getByText('无效的设备二维码')).toBeVisible();
  await phone.answer('确认');
  await phone.scan('quillon:equipment:primary-device-5-1');
  await expect(page.getByText('扫描的二维码不属于当前设备类别')).toBeVisible();
  await phone.answer('确认');

  // Leaves a search text that matches nothing. The following scan has to find its device all the
  // same.
  await front.getByRole('searchbox').fill('xx');
  await expect(front.getByText('没有数据')).toBeVisible();
  const unit = 'primary-device-1-8';
  await phone.scan(`quillon:equipment:${unit}`);
  await front.getByRole('textbox', { name: '文字描述' }).fill('压力不足');
  await phone.device('back');
  await phone.answer('否');
  // The answer "否" discards the text, so the device still counts as passed.
  await expect(deviceSwitch).toBeChecked();
  await phone.scan(`quillon:equipment:${unit}`);
  await phone.tap('确认');
  await phone.answer('确定', '请填写文字描述');
  await front.getByRole('textbox', { name: '文字描述' }).fill('压力不足');
  await phone.tap('确认');
  await expect(deviceSwitch).not.toBeChecked();

  // An already confirmed problem can't lose its description by going back, either.
  await front.getByRole('textbox', { name: '文字描述' }).fill('');
  await phone.device('back');
  await phone.answer('确定', '请填写文字描述');
  await front.getByRole('textbox', { name: '文字描述' }).fill('压力不足');
  await phone.device('back');
  await phone.tap('巡查结果');
  await expect(front.getByRole('button', { name: '问题设备' })).toContainText('1 个');
  // Here, an empty reply counts as a failure, because this entry had devices before.
  await phone.answerNext({ path: '/v1/patrol/device/patrol-3-2-1.2/item', body: { status: 0, data: null } });
  // Submitting requests the devices of the entries again, so the empty reply stops this first
  // attempt. The second one gets the real devices.
  await phone.tap('确认提交');
  await phone.expectToast('网络连接失败，请重试');
  await submitCheck(phone);
  await phone.open('RepairListPage');
  await expect(front.getByRole('button', { name: '压力不足' })).toBeVisible();
});

test('a large patrol opens despite lost replies, and is saved even if its page is left', async ({ phone }) => {
  const { front, page } = phone;
  // The entries of this patrol are loaded one by one, each with its own request. Their counts show
  // below what was repeated.
  const entry = (number: number) => `/v1/patrol/device/patrol-6-2-1.${number}/item`;
  const requestCount = async (number: number) => (await phone.requests(entry(number))).length;
  /** Delays the first six replies and so all others, because browsers send only six requests at a time. */
  const delayFirstEntries = async (delay: number) => {
    for (let number = 1; number <= 6; number++) await phone.answerNext({ path: entry(number), delay });
  };
  const open = () => phone.tapNotification('patrol', 'patrol-6-2-1', 'middle');
  await phone.signIn('supervisor');
  // Entry 50 fails twice and entry 57 once.
  for (const number of [50, 50, 57]) await phone.answerNext({ path: entry(number), drop: true });
  await open();
  await expect(front.getByRole('button', { name: '巡查结果' })).toBeVisible({ timeout: 10_000 });
  // Only the lost requests are repeated: two failures and a success make 3 for entry 50, one of
  // each makes 2 for entry 57, and entry 56 needs just 1.
  expect([await requestCount(50), await requestCount(56), await requestCount(57)]).toEqual([3, 1, 2]);

  await delayFirstEntries(3000);
  await phone.device('back');
  await phone.answer('保存');
  await expect(page.getByText('保存中', { exact: true })).toBeVisible();
  await phone.device('back');
  await phone.device('back');
  await phone.answer('确定');
  await phone.expectPage('MessagePage', {});
  // Saving loads the entries again, but the first six are still held up. The last one hasn't been
  // requested a third time, which shows that the page was left before the save was finished.
  expect(await requestCount(57)).toBe(2);
  await expect.poll(async () => (await phone.requests('/v1/patrol/patrol-6-2-1/temp/save')).length).toBe(1);

  // If the page is left while it loads, the remaining entries are not requested.
  await delayFirstEntries(1000);
  await open();
  // The third request for entry 1, after those of the first opening and the save, shows that
  // loading has begun again.
  await expect.poll(() => requestCount(1)).toBe(3);
  await phone.device('back');
  // Longer than the delay of one second, so the requests that were waiting would have gone out by
  // now.
  await page.waitForTimeout(2000);
  // Two requests from the first opening and one from the save. The abandoned opening adds none.
  expect(await requestCount(57)).toBe(3);

  await phone.answerNext({ path: entry(50), body: { status: 500, message: '服务繁忙' } });
  await open();
  await expect(front.getByText('服务繁忙')).toBeVisible();
  await expect(front.getByText('负责人：葛振华')).toBeVisible();
  // Three from the first opening, one from the save and one now. A reply with an error is shown to
  // the user at once and not requested again, unlike a lost one.
  expect(await requestCount(50)).toBe(5);
});

test('a risk assessment leads from item to item and shows the total score', async ({ phone }) => {
  const { front } = phone;
  await phone.signIn('teacher');
  await phone.tapNotification('patrol', 'patrol-4-2-1');
  const expectItem = (place: string) => expect(front.getByText(place, { exact: true })).toBeVisible();
  await expectItem('1/60');
  await phone.tap('满分');
  // The full score needs no further entry, so the app moves on by itself.
  await expectItem('2/60');
  await phone.tap('下一项');
  await phone.answer('确定', '请填写分数！');
  const score = front.getByRole('textbox', { name: '其他分数' });
  await score.fill('55');
  await phone.expectToast('分数不能大于总分数');
  // A score above the maximum is removed, not reduced to the maximum.
  await expect(score).toHaveValue('');
  await score.fill('4.55');
  // Only one decimal place is kept, and the rest is cut off: 4.55 becomes 4.5.
  await expect(score).toHaveValue('4.5');
  await expect(front.getByText('得分：5', { exact: true })).toBeVisible();
  await front.getByRole('textbox', { name: '隐患描述' }).fill('缺两天记录');
  await pickOneArea(phone, '隐患区域', '配电房');
  // The total stays at 5 until the reduced score has both a description and an area. Then it is 5
  // + 4.5 = 9.5.
  await expect(front.getByText('得分：9.5', { exact: true })).toBeVisible();

  await phone.tap('巡查进度');
  await expect(front.getByText('巡查进度：0/12')).toBeVisible();
  await phone.tap('食品安全');
  await phone.tap('食材采购');
  // The progress page leads directly to any item, forwards to number 31 and then back to number 3.
  await expectItem('31/60');
  await phone.tap('巡查进度');
  await phone.tap('消防安全');
  await phone.tap('消防通道');
  await expectItem('3/60');

  await phone.tap('巡查结果');
  // Besides the 9.5 points from above, this includes 230 points for items that weren't touched in
  // this test.
  await expect(front.getByText('239.5')).toBeVisible();
  await phone.tap('查看不通过项');
  await score.fill('');
  await phone.tap('保存');
  await phone.answer('确定', '您有项目未评分');
  // Zero is a valid score, unlike an empty field. The total falls by the former 4.5 points, from
  // 239.5 to 235.
  await phone.tap('0分');
  await phone.tap('保存');
  await expect(front.getByText('235', { exact: true })).toBeVisible();
  await submitCheck(phone);
  await phone.open('DangerListPage');
  // The description of an item with a reduced score is reported as a danger, just like a failed
  // item of other patrols.
  await expect(front.getByRole('button', { name: '缺两天记录' })).toBeVisible();
});

test('scanning the code of an area shows its patrols', async ({ phone }) => {
  const { front } = phone;
  await phone.signIn('guard');
  await phone.tab('应用');
  await phone.scan('quillon:area:primary-area-22', /扫/);
  await phone.tap('每日校园巡查');
  await expect(front.getByText('负责人：赵铁山')).toBeVisible();
});
