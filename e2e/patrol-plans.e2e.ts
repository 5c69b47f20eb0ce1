/*
 * Checks how a dispatcher releases patrol plans and how the resulting patrols show up in lists. A
 * plan is built with the helpers in a fixed order: `beginPlan` opens the form, `addGroup` runs
 * once for each group, and `submitForToday` picks the day and sends the form. The tests then look
 * at the request that was sent, or at the phones of the chosen members. The later tests cover the
 * choice of days, filters and lists that must refresh or reset.
 */
import { expect, test, type Phone } from './app.ts';
import { choosePeople, pickToday } from './steps.ts';

const RELEASE = '/v1/patrolOverview/createOverview';

/**
 * Needs the open release form and returns to it. The final check waits until the chosen members
 * are shown there, joined as in "赵铁山、田大勇", so the names must be given in the order in which the
 * app lists them.
 */
async function addGroup(phone: Phone, content: string | RegExp, members: string[]): Promise<void> {
  const { front } = phone;
  await phone.tap('+添加');
  await front.getByRole('checkbox', { name: content }).check();
  await choosePeople(phone, /^选择人员$/, ...members);
  await expect(front.getByText(members.join('、'))).toBeVisible();
}

async function beginPlan(phone: Phone, kind: string, name: string): Promise<void> {
  await phone.open('PatrolReleasePage');
  await phone.tap('巡查类型');
  await phone.answer(kind);
  await phone.front.getByLabel('任务名称').fill(name);
}

/**
 * The button disappears only when the form closes, which means that the plan was accepted. After a
 * refusal, the form stays open and this check fails.
 */
async function submitForToday(phone: Phone): Promise<void> {
  const { front } = phone;
  await pickToday(phone);
  await phone.tap('提交');
  await expect(front.getByRole('button', { name: '提交' })).toBeHidden();
}

const patrolTodoRow = (phone: Phone) => phone.page.locator('.todo', { hasText: '安全巡查' });

test('a plan for two groups appears among the to-dos of their members', async ({ phone, phoneOf }) => {
  const guard = await phoneOf('guard');
  // The starting value for the comparison below: the new plan has to raise it from 2 to 3.
  await expect(patrolTodoRow(guard).locator('.badge')).toHaveText('2');

  await phone.signIn('dispatcher');
  await beginPlan(phone, '区域巡查', '放学前巡查');
  await addGroup(phone, '操场', ['赵铁山', '田大勇']);
  await phone.tap('+添加');
  // An area that is already in one group of the plan can't be chosen for another.
  await expect(phone.front.getByRole('checkbox', { name: '操场' })).toBeDisabled();
  await phone.device('back');
  await addGroup(phone, '配电房', ['林晓燕']);
  await submitForToday(phone);
  // The default covers the case that no request was sent. `body` is then undefined, and the next
  // check fails with a clear message instead of an error in this line.
  const [{ body } = { body: undefined }] = await phone.requests(RELEASE);
  // A plan for single days carries no weekdays or dates, so its `timeStr` is an empty object,
  // written as text.
  expect(body).toMatchObject({ type: 'DAY', patrolType: 'AREA', patrolCount: 1, timeStr: '{}', autoComplete: false });
  // The short name "操场" was enough to find the area, because names match in part, but the group
  // must carry the full name.
  expect(body.groups).toMatchObject([
    { name: '操场、田径场、篮球场、器材室', memberIds: ['primary-guard', 'primary-guard2'] },
    { name: '配电房', memberIds: ['primary-teacher'], areas: [{ id: 'primary-area-32', name: '配电房' }] },
  ]);

  await guard.start();
  await expect(patrolTodoRow(guard).locator('.badge')).toHaveText('3');
  await patrolTodoRow(guard).tap();
  await expect(guard.front.getByRole('tab', { name: '日巡查' })).toContainText('2');
  const task = guard.page.locator('app-patrol-task-row', { hasText: '放学前巡查' });
  await expect(task).toContainText('操场、田径场、篮球场、器材室');
  const teacher = await phoneOf('teacher');
  await expect(patrolTodoRow(teacher)).toContainText('放学前巡查');
});

test('a plan can also be about devices or risk indicators', async ({ phone, phoneOf }) => {
  await phone.signIn('dispatcher');
  await beginPlan(phone, '设备设施巡查', '灭火器检查');
  await addGroup(phone, /干粉灭火器/, ['吴建平']);
  await phone.tap('+添加');
  // Waiting for another kind of device first proves that the list has loaded. Without it, the next
  // check would also pass on an empty list. Devices already used are left out of the list, whereas
  // areas are only disabled.
  await expect(phone.front.getByRole('checkbox', { name: /消火栓/ })).toBeVisible();
  await expect(phone.front.getByRole('checkbox', { name: /干粉灭火器/ })).toBeHidden();
  await phone.device('back');
  await submitForToday(phone);

  await beginPlan(phone, '安全稳定风险评估', '食堂评估');
  await addGroup(phone, '食品安全', ['吴建平']);
  // The closing bracket is missing on purpose, because further items may follow the first two.
  await expect(phone.front.getByText('食品安全(食材采购、食品留样')).toBeVisible();
  await submitForToday(phone);

  const repairer = await phoneOf('repairer');
  await patrolTodoRow(repairer).tap();
  const tasks = repairer.page.locator('app-patrol-task-row');
  await expect(tasks.filter({ hasText: '灭火器检查' })).toBeVisible();
  await expect(tasks.filter({ hasText: '食堂评估' })).toContainText('食品安全');
});

test('the form of a refused weekly plan stays open and can be sent again', async ({ phone }) => {
  await phone.signIn('dispatcher');
  // Opened with an area, the form already contains a group for it, which lacks only its members.
  await phone.open('PatrolReleasePage', { area: { id: 'primary-area-32', name: '配电房' } });
  const { front } = phone;
  await front.getByLabel('任务名称').fill('夜间巡查');
  await phone.tap('提交');
  await phone.expectToast('请选择人员');
  // Waits until the message is gone, so that it can't be mistaken for a later one.
  await expect(phone.page.getByRole('status')).toBeHidden();
  await phone.tap(/^配电房/);
  await choosePeople(phone, /^选择人员$/, '赵铁山');

  await front.getByText('周巡查').tap();
  await phone.tap('巡查日期');
  // These are positions among the days that can be selected: the first and the seventh.
  for (const day of [0, 6]) await front.locator('app-month button:enabled').nth(day).tap();
  await phone.tap('确定');
  await front.locator('.block', { hasText: '消息推送时间' }).getByRole('button', { name: '周三' }).tap();
  // Applies to one request only, so the second attempt reaches the server.
  await phone.answerNext({ path: RELEASE, body: { status: 409, message: '计划冲突' } });
  await phone.tap('提交');
  await phone.expectToast('计划冲突');
  await phone.tap('提交');
  await expect(front.getByRole('button', { name: '提交' })).toBeHidden();
  const [refused, sent] = await phone.requests(RELEASE);
  // Equal bodies show that the refusal changed nothing in the form and that no entry was lost.
  expect(sent!.body).toEqual(refused!.body);
  // "周三" is sent as day 3. `timeStr` is JSON inside a string, hence the search for a piece of
  // text.
  expect(sent!.body.timeStr).toContain('"pushWeek":3');
});

test('a daily plan opens its patrols, whose counts follow the filter', async ({ phone }) => {
  await phone.signIn('dispatcher');
  // The lost count must lead to a message, but the rest of the page must remain usable.
  await phone.answerNext({ path: '/v1/patrol/anytime/count', drop: true });
  await phone.open('PatrolIndexPage');
  await phone.expectToast('加载失败：网络连接失败，请重试');
  const { front } = phone;
  await front.getByRole('tab', { name: '校园所有巡查' }).tap();
  await phone.tap('日巡查');
  await phone.tap('教学楼每日巡查');
  const open = front.getByRole('tab', { name: '未巡查' });
  await expect(open).toContainText('7');
  await open.tap();
  // The number on the tab and the length of the list have to agree.
  await expect(front.getByRole('button', { name: '教学楼每日巡查' })).toHaveCount(7);
  await phone.tap('筛选');
  await phone.page.getByLabel('关键字').fill('操场');
  await phone.tap('搜索');
  await expect(front.getByText('信息是空的哦~')).toBeVisible();
  // The number on the tab must follow the filter as well, not only the list.
  await expect(open).not.toContainText('7');
  await phone.tap('筛选');
  await phone.device('back');
  await phone.tap('重置');
  await expect(open).toContainText('7');
  await front.getByRole('tab', { name: '已巡查' }).tap();
  await expect(front.getByRole('button', { name: '教学楼每日巡查' }).first()).toContainText('已巡查');
});

test('a list that was left open overnight shows the patrols of the new day', async ({ phone }) => {
  const { front, page } = phone;
  const today = new Date();
  // The app starts exactly one day in the past. `today` was read before, so both times come from
  // the same clock reading.
  await page.clock.install({ time: today.getTime() - 24 * 3_600_000 });
  await phone.signIn('guard');
  await phone.open('PatrolTodoPage');
  await expect(front.getByText('信息是空的哦~')).toBeVisible();
  // Moves the clock without firing timers. The new patrols can therefore appear only because of
  // the event below.
  await page.clock.setSystemTime(today);
  // The user returns to the app.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await expect(front.getByRole('button', { name: '每日校园巡查' })).toBeVisible();
});

test('the days of a monthly plan are selected by date, weekday or week; only the shown selection counts', async ({
  phone,
}) => {
  const { front } = phone;
  // The button carries the name of the current form of selection, so the caller has to pass the
  // current form first and then the new one.
  const switchChoice = async (form: string, other: string) => {
    await phone.tap(form);
    await phone.answer(other);
  };
  await phone.signIn('dispatcher');
  await phone.open('PatrolReleasePage');
  await front.getByText('月巡查').tap();
  await phone.tap('巡查日期');
  await phone.tap('确定');
  await phone.tap('可选时间段');
  await switchChoice('按具体日期选择', '按星期选择');
  await phone.tap('周三');
  await switchChoice('按星期选择', '按各周选择');
  await phone.tap('第二周');
  // Back to weekdays: "周三" must still be selected, while "第二周" from the other form must not count.
  // The pattern at the end allows nothing besides "周三".
  await switchChoice('按各周选择', '按星期选择');
  await phone.tap('确定');
  await expect(front.getByRole('button', { name: '可选时间段' })).toHaveText(/:\s*周三\s*$/);
});

test('in the to-do list of patrols, a tap on the selected tab resets the period', async ({ phone }) => {
  const { front } = phone;
  await phone.signIn('guard');
  await phone.open('PatrolTodoPage');
  await phone.tap('本日');
  await phone.answer('全部');
  await expect(front.getByRole('button', { name: '全部' })).toBeVisible();
  // This tab is already selected, so the tap changes no tab. It only takes the period back from
  // "全部" to "本日".
  await front.getByRole('tab', { name: '日巡查' }).tap();
  await expect(front.getByRole('button', { name: '本日' })).toBeVisible();
});
