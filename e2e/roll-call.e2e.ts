/*
 * Plays through roll calls on the phones of a teacher, a principal and a guard, and checks both
 * what the screen shows and what the service receives. A roll belongs to a class, a date and a
 * half-day, and the phones see the same stored rolls, which lets the tests stage conflicts between
 * colleagues. Network failures are arranged with answerNext right before the step that sends the
 * request, so earlier requests must have finished by then. Counting the requests to PATH shows
 * whether a roll was really sent.
 */
import { expect, test, type Phone } from './app.ts';
import { today } from './steps.ts';

const PATH = '/v1/appapi/studentcheck';
/** Sets the phone's time, and makes the app read it, as when the user returns to the app. */
async function setTime({ page }: Phone, time: string): Promise<void> {
  // Text without a zone is read as local time of the test process. A fixed time stops only what
  // Date returns; timers go on running.
  await page.clock.setFixedTime(new Date(`${today()}T${time}`));
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
}
const submitButton = (phone: Phone) => phone.front.getByRole('button', { name: '提交' });

/**
 * Goes through the list instead of opening the form directly, so that the list lies beneath the
 * form. Tests rely on this when they expect to be back on the list after submitting. Sign in
 * first.
 */
async function openNewRollCall(phone: Phone): Promise<void> {
  await phone.open('StudentCheckListPage');
  await phone.tap('新增');
  await phone.expectPage('StudentCheckAddPage', {});
}

test('a teacher calls the roll twice a day and corrects it, and the statistics change', async ({ phone, phoneOf }) => {
  // The last minute of the forenoon: the roll sent below has timeType 1, while a form opened at
  // 12:00 starts with 下午.
  await setTime(phone, '11:59');
  await phone.signIn('teacher');
  await openNewRollCall(phone);
  const { front, page } = phone;
  await expect(front.getByText('应到 10，未到 0')).toBeVisible();
  // A different mark replaces the student's earlier one, and the same mark again removes it. So
  // 杨欣怡 ends with 病假 and 谢浩然 with no mark.
  await phone.tap('杨欣怡 事假');
  await phone.tap('杨欣怡 病假');
  await phone.tap('谢浩然 旷课');
  await phone.tap('谢浩然 旷课');
  await phone.tap('杨欣怡 备注');
  const remark = page.getByPlaceholder('选填，2-12字之间');
  // Three characters with the spaces, but one after trimming, which is below the minimum of 2. The
  // dialog stays open for another try, and ' 发烧 ' then passes with exactly 2 and is sent without
  // its spaces.
  await remark.fill(' 烧 ');
  await page.getByRole('button', { name: '确定' }).tap();
  await phone.expectToast('备注的长度必须是2-12个字之间');
  await remark.fill(' 发烧 ');
  await phone.answer('确定');
  // Absences hidden by the search are sent, too.
  await front.getByRole('searchbox').fill('张思琪');
  await phone.tap('张思琪 旷课');
  await front.getByRole('searchbox').fill('浩然');
  // Neither marked student matches 浩然, so the count covers the whole class and not just the rows
  // found.
  await expect(front.getByText('应到 10，未到 2')).toBeVisible();
  await submitButton(phone).tap();
  await phone.expectPage('StudentCheckListPage', {});
  const [sent] = (await phone.requests(PATH)).map(({ body }) => body);
  // Objects may have more properties than listed here, but arrays must match in length, so this
  // also proves that 谢浩然 isn't sent.
  expect(sent).toMatchObject({
    studentCheck: {
      date: today(),
      timeType: 1,
      classId: 'primary-class-1',
      className: '一年级1班',
      gradeName: '一年级',
    },
    studentCheckItemList: [
      { studentName: '杨欣怡', state: 2, remark: '发烧' },
      { studentName: '张思琪', state: 4, remark: '' },
    ],
  });
  expect(sent.studentCheck.weekOfSemester).toBeGreaterThan(0);
  // A locator is looked up anew at each use, so this one serves for both half-days and for the
  // corrected numbers.
  const row = phone.front.getByRole('button', { name: today() });
  // 10 students less 1 ill and 1 truant leaves 8.
  await expect(row).toContainText('上午：到校人数8人，病假1人，事假0人，旷课1人');

  await setTime(phone, '12:00');
  await openNewRollCall(phone);
  await expect(phone.front.getByRole('radio', { name: '下午' })).toBeChecked();
  await phone.tap('谢浩然 事假');
  await submitButton(phone).tap();
  await phone.expectPage('StudentCheckListPage', {});
  await expect(row).toContainText('下午：到校人数9人，病假0人，事假1人，旷课0人');

  await row.tap();
  // 谢浩然 was marked only in the afternoon, so these names show that the page opens with the
  // forenoon's roll.
  await expect(phone.front.locator('strong')).toHaveText(['杨欣怡', '张思琪']);
  await phone.tap('修改');
  await expect(phone.front.getByRole('button', { name: '杨欣怡 备注 发烧' })).toBeVisible();
  await phone.tap('张思琪 旷课');
  await submitButton(phone).tap();
  await phone.expectPage('StudentCheckDetailPage', {});
  await expect(phone.front.getByText('张思琪')).toHaveCount(0);
  await phone.device('back');
  await expect(row).toContainText('上午：到校人数9人，病假1人，事假0人，旷课0人');

  const principal = await phoneOf('principal');
  await principal.open('StudentCheckStatisticsPage');
  await principal.front.getByRole('tab', { name: '各班级汇总' }).tap();
  // 9 of 10 students are present in both half-days, so the rate stays at 90.00% and only the
  // counts after it tell them apart.
  await expect(principal.front.getByRole('row', { name: '一年级 1班 90.00% 1 1 0' })).toBeVisible();
  await principal.front.getByText('下午').tap();
  await expect(principal.front.getByRole('row', { name: '一年级 1班 90.00% 0 1 0' })).toBeVisible();
  await expect(principal.front.getByRole('row', { name: '一年级 2班' })).toContainText('未点名');
  await principal.front.getByRole('tab', { name: '全校汇总' }).tap();
  // The shares refer to all 60 students of the school: 9 present are 15.00%, and the 50 outside
  // this class, whose rolls weren't called, are 83.33%.
  await expect(principal.front.getByRole('img', { name: /^正常 15.00%.*未点名 83.33%$/ })).toBeVisible();
});

test('a roll can’t be sent before the service has checked its class and half-day', async ({ phone }) => {
  await setTime(phone, '08:00');
  await phone.signIn('principal');
  await phone.open('StudentCheckAddPage', { classId: 'primary-class-1' });
  const { front, page } = phone;
  // Waits for the form's first check to end, or that check would use up the dropped answer
  // prepared below.
  await expect(submitButton(phone)).toBeEnabled();
  await phone.tap('杨欣怡 病假');

  await phone.answerNext({ path: `${PATH}/record`, drop: true });
  await front.getByText('下午').tap();
  await expect(front.getByText('网络连接失败，请重试')).toBeVisible();
  await expect(submitButton(phone)).toBeDisabled();
  await phone.tap('重试');
  await expect(submitButton(phone)).toBeEnabled();
  // The mark made before the failed check survives both the failure and the retry.
  await expect(front.getByText('未到 1')).toBeVisible();

  // This day is in no known semester.
  await front.getByLabel('日期').fill('2020-03-02');
  // Outside a semester the week is 0, but the weekday is still worked out: 2 March 2020 was a
  // Monday.
  await expect(front.getByText('第0周 星期一')).toBeVisible();
  await expect(submitButton(phone)).toBeDisabled();
  await front.getByLabel('日期').fill(today());
  await expect(submitButton(phone)).toBeEnabled();
  // An iPhone lets the user pick a future day, which the app replaces with today.
  await front.getByLabel('日期').fill('2099-01-01');
  await expect(front.getByLabel('日期')).toHaveValue(today());

  // Starts waiting before the tap, because a quick response could otherwise be missed. It must
  // have arrived before the next delay is set up, which is meant for the change of class.
  const answered = page.waitForResponse(/studentcheck\/record/);
  await front.getByText('上午').tap();
  await answered;
  // The button is disabled while the app checks whether the selected class already has a roll, and stays so if it has.
  await phone.answerNext({ path: `${PATH}/record`, delay: 1500 });
  await phone.tap('一年级1班');
  await phone.answer('一年级2班');
  // Marks belong to the students of one class, so another class starts without any, whereas the
  // change of half-day kept them.
  await expect(front.getByText('未到 0')).toBeVisible();
  await expect(submitButton(phone)).toBeDisabled();
  await expect(front.getByText('当前的时间已存在数据')).toBeVisible();
  await expect(submitButton(phone)).toBeDisabled();
});

for (const when of ['meanwhile', 'after a lost request']) {
  test(`a roll isn’t called twice if a colleague called it ${when}`, async ({ phone, phoneOf }) => {
    await phone.signIn('teacher');
    await phone.open('StudentCheckAddPage', { classId: 'primary-class-1' });
    await phone.tap('杨欣怡 病假');
    const principal = await phoneOf('principal');
    await principal.open('StudentCheckAddPage', { classId: 'primary-class-1' });
    // The teacher's form must pass its check before the principal submits. Otherwise it would find
    // the other roll while loading, and the tap below would test nothing.
    await expect(submitButton(phone)).toBeEnabled();
    if (when === 'after a lost request') {
      // A dropped request leaves nothing stored, so the principal can still submit. With lose, the
      // service stores the data and only the reply is missing.
      await phone.answerNext({ path: PATH, drop: true });
      await submitButton(phone).tap();
      await phone.expectToast('网络连接失败，请重试');
    }
    await submitButton(principal).tap();
    await principal.expectToast('操作成功');
    await submitButton(phone).tap();
    await phone.expectToast('当前的时间已存在数据');
    await expect(submitButton(phone)).toBeDisabled();
    // Requests of both phones count. In the first case they are the principal's roll and the
    // teacher's refused one. In the second they are the dropped request and the principal's roll:
    // the teacher's last tap finds that roll without sending another.
    expect(await phone.requests(PATH)).toHaveLength(2);
  });
}

test('a roll can be changed and sent again after each lost reply', async ({ phone }) => {
  await phone.signIn('teacher');
  await openNewRollCall(phone);
  const mark = (name: string) => phone.tap(`${name} 旷课`);
  // After the first round the service already holds this roll, so the later submissions must not
  // be refused as a second roll for the same half-day.
  for (const name of ['杨欣怡', '谢浩然']) {
    await mark(name);
    await phone.answerNext({ path: PATH, lose: true });
    await submitButton(phone).tap();
    await phone.expectToast('网络连接失败，请重试');
  }
  // Takes the mark back. Only 谢浩然 remains, hence 旷课1人 in the list.
  await mark('杨欣怡');
  await submitButton(phone).tap();
  await phone.expectPage('StudentCheckListPage', {});
  await expect(phone.front.getByRole('button', { name: today() })).toContainText('旷课1人');
});

test('a roll appears in the list even if the user leaves the form while it is being sent', async ({ phone }) => {
  await phone.signIn('teacher');
  await openNewRollCall(phone);
  await expect(submitButton(phone)).toBeEnabled();
  await phone.answerNext({ path: PATH, delay: 1500 });
  await submitButton(phone).tap();
  // The first press of the back key only hides the cover.
  await phone.device('back');
  await phone.device('back');
  await phone.answer('确定');
  await phone.expectPage('StudentCheckListPage', {});
  // The list may open before the delayed request is finished, so the row has to turn up without
  // the page being opened again.
  await expect(phone.front.getByRole('button', { name: today() })).toBeVisible();
});

test('absences are also read if the service sends numbers as texts', async ({ phone }) => {
  const { front, page } = phone;
  await setTime(phone, '08:00');
  await phone.signIn('teacher');
  await page.route(/appapi.studentcheck/, async (route) => {
    const response = await route.fetch();
    const { result, ...envelope } = await response.json();
    // Turns numbers at any depth into texts, such as state 2 into "2", but leaves the envelope
    // with its code alone. Wrapping result in an object matters for answers without one: they give
    // '{}', while JSON.stringify(undefined) gives no text that JSON.parse could read.
    const texts = JSON.stringify({ result }, (_, value) => (typeof value === 'number' ? `${value}` : value));
    await route.fulfill({ response, json: { ...envelope, ...JSON.parse(texts) } });
  });
  await openNewRollCall(phone);
  await phone.tap('杨欣怡 病假');
  await submitButton(phone).tap();
  await phone.tap(today());
  await expect(front.locator('strong')).toHaveText(['杨欣怡']);
  await phone.tap('修改');
  await phone.tap('谢浩然 旷课');
  await submitButton(phone).tap();
  await phone.expectPage('StudentCheckDetailPage', {});
  await expect(front.locator('strong')).toHaveText(['谢浩然', '杨欣怡']);

  await phone.device('back');
  await openNewRollCall(phone);
  // The time is still 08:00, so the form starts with the half-day just called, and must recognise
  // the stored roll although its numbers arrive as texts.
  await expect(front.getByText('当前的时间已存在数据')).toBeVisible();
  await expect(submitButton(phone)).toBeDisabled();
});

test('two simultaneous corrections of one roll keep the changes of both users', async ({ phone, phoneOf }) => {
  await setTime(phone, '08:00');
  await phone.signIn('teacher');
  await openNewRollCall(phone);
  await submitButton(phone).tap();
  await phone.tap(today());
  await phone.tap('修改');
  await phone.expectPage('StudentCheckEditPage', { timeTypeId: 1 });
  // Reads the parameters of the teacher's open form, so that the colleague opens the same roll
  // before either of them has changed it.
  const { params } = await phone.device<{ params: { id: string } }>('front');
  const colleague = await phoneOf('principal');
  await colleague.open('StudentCheckEditPage', params);

  await phone.tap('谢浩然 旷课');
  await colleague.tap('杨欣怡 病假');
  await submitButton(colleague).tap();
  await colleague.expectToast('操作成功');
  // The correction isn't sent if the latest marks can't be loaded.
  await phone.answerNext({ path: `${PATH}/${params.id}`, drop: true });
  await submitButton(phone).tap();
  await phone.expectToast('网络连接失败，请重试');
  // These are the first roll and the colleague's correction. The teacher's attempt adds none,
  // because the latest marks are loaded before anything is sent.
  expect(await phone.requests(PATH)).toHaveLength(2);
  // The teacher's mark is stored despite the lost reply, and can be taken back.
  await phone.answerNext({ path: PATH, lose: true });
  await submitButton(phone).tap();
  // The toast has the same text as after the previous failure, so the third request is awaited
  // first to tell the two apart.
  await expect.poll(() => phone.requests(PATH)).toHaveLength(3);
  await phone.expectToast('网络连接失败，请重试');
  await phone.tap('谢浩然 旷课');
  await phone.tap('张思琪 事假');
  await submitButton(phone).tap();
  await phone.expectPage('StudentCheckDetailPage', {});
  // 张思琪 comes from the teacher and 杨欣怡 from the colleague, while 谢浩然 is gone because the teacher
  // took that mark back.
  await expect(phone.front.locator('strong')).toHaveText(['张思琪', '杨欣怡']);
});

test('an open form switches to the current half-day until a student is marked', async ({ phone }) => {
  const { front, page } = phone;
  // Starts at 16:00 yesterday: 16 hours later it is 08:00 today, and after 5 more hours 13:00,
  // when an untouched form would switch to 下午.
  const afternoon = new Date(`${today()}T16:00`);
  afternoon.setDate(afternoon.getDate() - 1);
  // Unlike setFixedTime, install also takes over the timers, so fastForward makes those that are
  // due fire, and no visibilitychange is needed.
  await page.clock.install({ time: afternoon });
  await phone.signIn('teacher');
  await openNewRollCall(phone);
  await expect(front.getByRole('radio', { name: '下午' })).toBeChecked();
  await page.clock.fastForward('16:00:00');
  await expect(front.getByRole('radio', { name: '上午' })).toBeChecked();
  await phone.tap('杨欣怡 病假');
  // Leaves the roll without absences. Having marked a student once is enough to keep the forenoon.
  await phone.tap('杨欣怡 病假');
  await page.clock.fastForward('05:00:00');
  await submitButton(phone).tap();
  await phone.expectToast('操作成功');
  const [sent] = await phone.requests(PATH);
  expect(sent?.body.studentCheck).toMatchObject({ date: today(), timeType: 1 });
});

test('statistics need a permission, and can be reloaded after a failure', async ({ phone, phoneOf }) => {
  const guard = await phoneOf('guard');
  await guard.open('StudentCheckStatisticsPage');
  await expect(guard.front.getByText('您没有对应操作权限')).toBeVisible();
  await expect(guard.front.getByText('全校学生')).toBeHidden();

  await phone.signIn('principal');
  await phone.open('StudentCheckStatisticsPage');
  await expect(phone.front.getByText('全校学生：60人')).toBeVisible();
  await phone.answerNext({ path: `${PATH}/statistics/school`, body: { code: 500 } });
  await phone.front.getByText('上午').tap();
  await expect(phone.front.getByText('获取数据失败，请重试')).toBeVisible();
  // The old figures must go, since they belong to the half-day selected before.
  await expect(phone.front.getByText('全校学生')).toBeHidden();
  await phone.tap('重新加载');
  await expect(phone.front.getByText('全校学生：60人')).toBeVisible();
});
