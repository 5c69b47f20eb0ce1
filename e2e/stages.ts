import { expect, type Phone } from './app.ts';

/** Ticks people in the picker behind a row of a form. */
export async function choose({ front }: Phone, role: string | RegExp, ...names: string[]): Promise<void> {
  await front.getByRole('button', { name: role }).tap();
  for (const name of names) await front.getByRole('checkbox', { name }).check();
  await front.getByRole('button', { name: '完成' }).tap();
}

/** Takes a choice from the sheet behind a row of a form. */
export async function select({ front, page }: Phone, row: string, choice: string): Promise<void> {
  await front.getByRole('button', { name: row }).tap();
  await page.getByRole('button', { name: choice }).tap();
}

export async function pickArea({ front }: Phone, area: string): Promise<void> {
  await front.getByRole('button', { name: '隐患区域' }).tap();
  await front.getByRole('searchbox').fill(area);
  await front.getByRole('checkbox', { name: area }).check();
  await front.getByRole('button', { name: '确定' }).tap();
}

/** Of a plan of patrols: today stands first among the days that can be picked. */
export async function pickToday({ front }: Phone): Promise<void> {
  await front.getByRole('button', { name: '巡查日期' }).tap();
  await front.locator('app-month button:enabled').first().tap();
  await front.getByRole('button', { name: '确定' }).tap();
}

/** The one area that a form asks for. */
export async function pickPlace({ front }: Phone, row: string, area: string): Promise<void> {
  await front.getByRole('button', { name: row }).tap();
  await front.getByRole('searchbox').fill(area);
  await front.getByRole('button', { name: `选择${area}` }).tap();
}

export const send = ({ front }: Phone): Promise<void> => front.getByRole('button', { name: '提交', exact: true }).tap();

export async function submit(phone: Phone): Promise<void> {
  await send(phone);
  await expect(phone.page.getByRole('status')).toHaveText('提交成功');
}

/** Takes a report back from its row, which must be the only one that can be. */
export async function revoke({ front, page }: Phone): Promise<void> {
  await front.getByRole('button', { name: '撤销上报' }).tap();
  await page.getByRole('button', { name: '确定' }).tap();
}

/** What a school wants to know of a visitor, for a day that no sample is about. */
export async function describeVisitor({ front }: Phone, whose: '您的' | '访客', reason: string): Promise<void> {
  await front.getByLabel('姓名').fill('魏长青');
  await front.getByPlaceholder(`请输入${whose}手机号码`).fill('13712345678');
  await front.getByPlaceholder(`请输入${whose}身份证号码`).fill('11010519800101123x');
  await front.getByLabel('到访时间').fill('2099-03-02T09:05');
  await front.getByLabel('来访事由').fill(reason);
}

/** Opens a record from the to-do list, as the person whose turn it is. */
export async function take({ front }: Phone, tab: string, description: string): Promise<void> {
  await front.getByRole('tab', { name: tab }).tap();
  await front.getByRole('button', { name: description }).tap();
}

/**
 * From the dispatch to the end, by way of an acceptor who isn't content the first time. Both phones show their to-do
 * list; `dispatch` fills in what this kind of record asks for besides the people.
 */
export async function workOff(
  [dispatcher, handler]: [Phone, Phone],
  description: string,
  dispatch: () => Promise<void>,
): Promise<void> {
  await take(dispatcher, '待分派', description);
  await dispatch();
  await choose(dispatcher, '处理负责人', '吴建平');
  await choose(dispatcher, '验收人员', '陈志刚');
  await submit(dispatcher);

  for (const [note, verdict] of [
    ['先用胶带固定', '验收不通过'],
    ['换了新的', '验收通过'],
  ] as const) {
    await take(handler, '待处理', description);
    await handler.front.getByLabel('处理补充说明').fill(note);
    await submit(handler);

    await take(dispatcher, '待验收', description);
    await expect(dispatcher.front.getByText(note)).toBeVisible();
    await dispatcher.front.getByText(verdict).tap();
    await dispatcher.front.getByLabel('验收意见').fill(`${verdict}，看过了`);
    await submit(dispatcher);
  }
}

export async function signOut(phone: Phone): Promise<void> {
  await phone.open('SettingPage');
  await phone.front.getByRole('button', { name: '退出登录' }).tap();
  await phone.page.getByRole('alertdialog').getByRole('button', { name: '退出' }).tap();
  await expect(phone.front.getByRole('button', { name: '获取验证码' })).toBeVisible();
}

/** The steps that a record's history names, in their order. */
export async function historyOf({ front }: Phone): Promise<string[]> {
  await front.getByRole('button', { name: '历史记录' }).tap();
  await expect(front.getByRole('heading', { name: '历史记录' })).toBeVisible();
  await expect(front.getByRole('article').first()).toBeVisible();
  const steps = await front.getByRole('article').getByRole('heading').allTextContents();
  await front.getByRole('button', { name: '返回' }).tap();
  return steps;
}
