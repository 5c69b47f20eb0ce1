import type { Locator } from '@playwright/test';
import { CLIP, PICTURE, expect, type Phone } from './app.ts';

export const SIGNED_ELSEWHERE = '您的账号已在其他设备上登录，请重新登录或检查密码是否泄露';

/** Returns today's date in the format of date fields, such as 2027-01-02. */
export const today = (): string => new Date().toLocaleDateString('sv');

/** Taps a button several times before the app can react. */
export const tapQuickly = (button: Locator, times = 2): Promise<void> =>
  button.evaluate((element: HTMLElement, times) => {
    for (let tap = 0; tap < times; tap++) element.click();
  }, times);

/** Delays each request for the microphone, and then refuses it. Without a microphone, the app records a tone. */
export const delayMicrophone = ({ page }: Phone, delay: number): Promise<void> =>
  page.evaluate((delay) => {
    navigator.mediaDevices.getUserMedia = () =>
      new Promise((_, fail) => setTimeout(fail, delay, new DOMException('', 'NotFoundError')));
  }, delay);

export async function choosePeople(phone: Phone, role: string | RegExp, ...names: string[]): Promise<void> {
  await phone.tap(role);
  for (const name of names) await phone.front.getByRole('checkbox', { name }).check();
  await phone.tap('完成');
}

/** Selects an option in the action sheet that a row of a form opens. */
export async function select(phone: Phone, row: string, choice: string): Promise<void> {
  await phone.tap(row);
  await phone.answer(choice);
}

/** Attaches files from the album: clips for names that end in ".mp4", otherwise pictures. */
export async function attach(phone: Phone, ...names: string[]): Promise<void> {
  const files = names.map((name) =>
    name.endsWith('.mp4') ? { name, type: 'video/mp4', base64: CLIP } : { name, type: 'image/png', base64: PICTURE },
  );
  await phone.device('pick', files);
  await select(phone, '添加图片', '从相册选取');
}

export async function recordVoice({ front, page }: Phone): Promise<void> {
  await front.getByRole('button', { name: /按住\s*说话/ }).hover();
  await page.mouse.down();
  await expect(page.getByText('请说话...')).toBeVisible();
  await page.waitForTimeout(2100);
  await page.mouse.up();
}

export async function comment(phone: Phone, text: string): Promise<void> {
  await phone.tap('写评论');
  await phone.front.getByRole('textbox', { name: '评论' }).fill(text);
  await phone.tap('发表');
}

/** Selects an area in the form for a danger, which accepts several areas. */
export async function pickDangerArea(phone: Phone, area: string): Promise<void> {
  await phone.tap('隐患区域');
  await phone.front.getByRole('searchbox').fill(area);
  await phone.front.getByRole('checkbox', { name: area }).check();
  await phone.tap('确定');
}

/** Selects today, the first selectable day, for a patrol plan. */
export async function pickToday(phone: Phone): Promise<void> {
  await phone.tap('巡查日期');
  await phone.front.locator('app-month button:enabled').first().tap();
  await phone.tap('确定');
}

/** Selects the area in a form that accepts only one area. */
export async function pickOneArea(phone: Phone, row: string, area: string): Promise<void> {
  await phone.tap(row);
  await phone.front.getByRole('searchbox').fill(area);
  await phone.tap(`选择${area}`);
}

export const tapSubmit = (phone: Phone): Promise<void> => phone.tap(/^提交$/);

export async function submit(phone: Phone): Promise<void> {
  await tapSubmit(phone);
  await phone.expectToast('提交成功');
}

/** Expects that a form shows what a colleague has written since, even if the user has scrolled away from it. */
export async function expectChange(phone: Phone, text: string): Promise<void> {
  await phone.expectToast('该上报已有新的进展，请查看');
  await expect(phone.front.getByText(text)).toBeInViewport();
}

/** Submits a form whose record a colleague has changed since. The first tap only shows the colleague's `text`. */
export async function submitAfterChange(phone: Phone, text: string): Promise<void> {
  await tapSubmit(phone);
  await expectChange(phone, text);
  await submit(phone);
}

export async function revoke(phone: Phone): Promise<void> {
  await phone.tap('撤销上报');
  await phone.answer('确定');
}

/** Fills in a visitor's data and a day on which the sample school has no visits. */
export async function fillVisitor({ front }: Phone, whose: '您的' | '访客', reason: string): Promise<void> {
  await front.getByLabel('姓名').fill('魏长青');
  await front.getByPlaceholder(`请输入${whose}手机号码`).fill('13712345678');
  await front.getByPlaceholder(`请输入${whose}身份证号码`).fill('11010519800101123x');
  await front.getByLabel('到访时间').fill('2099-03-02T09:05');
  await front.getByLabel('来访事由').fill(reason);
}

export async function openTodo(phone: Phone, tab: string, description: string): Promise<void> {
  await phone.front.getByRole('tab', { name: tab }).tap();
  await phone.tap(description);
}

/**
 * Dispatches, handles and accepts a record, after rejecting the work once. Both phones must show the to-do list.
 * `fillExtraFields` fills in dispatch fields that only some records have.
 */
export async function completeRecord(
  [dispatcher, handler]: [Phone, Phone],
  description: string,
  fillExtraFields: () => Promise<void>,
): Promise<void> {
  await openTodo(dispatcher, '待分派', description);
  await fillExtraFields();
  await choosePeople(dispatcher, '处理负责人', '吴建平');
  await choosePeople(dispatcher, '验收人员', '陈志刚');
  await submit(dispatcher);

  for (const [note, verdict] of [
    ['先用胶带固定', '验收不通过'],
    ['换了新的', '验收通过'],
  ] as const) {
    await openTodo(handler, '待处理', description);
    await handler.front.getByLabel('处理补充说明').fill(note);
    await submit(handler);

    await openTodo(dispatcher, '待验收', description);
    await expect(dispatcher.front.getByText(note)).toBeVisible();
    await dispatcher.front.getByText(verdict).tap();
    await dispatcher.front.getByLabel('验收意见').fill(`${verdict}，看过了`);
    await submit(dispatcher);
  }
}

export async function signOut(phone: Phone): Promise<void> {
  await phone.open('SettingPage');
  await phone.tap('退出登录');
  await phone.answer('退出');
  await expect(phone.front.getByRole('button', { name: '获取验证码' })).toBeVisible();
}

export async function historyOf(phone: Phone): Promise<string[]> {
  await phone.tap('历史记录');
  await expect(phone.front.getByRole('heading', { name: '历史记录' })).toBeVisible();
  await expect(phone.front.getByRole('article').first()).toBeVisible();
  const steps = await phone.front.getByRole('article').getByRole('heading').allTextContents();
  await phone.tap('返回');
  return steps;
}
