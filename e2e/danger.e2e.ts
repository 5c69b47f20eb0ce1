import { expect, test, type Phone } from './app.ts';

/** Ticks people in the picker behind a row of the form. */
async function choose({ front }: Phone, role: string, ...names: string[]): Promise<void> {
  await front.getByRole('button', { name: role }).tap();
  for (const name of names) await front.getByRole('checkbox', { name }).check();
  await front.getByRole('button', { name: '完成' }).tap();
}

async function select({ front, page }: Phone, row: string, choice: string): Promise<void> {
  await front.getByRole('button', { name: row }).tap();
  await page.getByRole('button', { name: choice }).tap();
}

async function submit({ front, page }: Phone): Promise<void> {
  await front.getByRole('button', { name: '提交', exact: true }).tap();
  await expect(page.getByRole('status')).toHaveText('提交成功');
}

/** Opens a record from the to-do list, as the person whose turn it is. */
async function take({ front }: Phone, tab: string, description: string): Promise<void> {
  await front.getByRole('tab', { name: tab }).tap();
  await front.getByRole('button', { name: description }).tap();
}

const TEXT = '围墙边的配电箱没有上锁';

test('a danger goes from its report through a refusal to its end', async ({ phone: teacher, phoneOf }) => {
  test.slow();
  const [dispatcher, handler] = [await phoneOf('director'), await phoneOf('repairer')];
  await dispatcher.open('DangerTodoPage');
  await expect(dispatcher.front.getByRole('tab', { name: '待分派' })).toHaveText('待分派 4');

  await teacher.signIn('teacher');
  await teacher.open('DangerListPage');
  await teacher.front.getByRole('button', { name: '手动上报' }).tap();
  await teacher.front.getByLabel('隐患文字描述').fill(TEXT);
  await teacher.front.getByRole('button', { name: '隐患区域' }).tap();
  await teacher.front.getByRole('searchbox').fill('田径场');
  await teacher.front.getByRole('checkbox', { name: '田径场' }).check();
  await teacher.front.getByRole('button', { name: '确定' }).tap();
  await submit(teacher);
  await expect(teacher.front.getByRole('button', { name: TEXT })).toContainText('待分派');

  await handler.open('DangerTodoPage');
  await dispatcher.open('DangerTodoPage');
  await expect(dispatcher.front.getByRole('tab', { name: '待分派' })).toHaveText('待分派 5');
  await take(dispatcher, '待分派', TEXT);
  await select(dispatcher, '隐患级别', '重大隐患');
  await select(dispatcher, '隐患类别', '其他不稳定因素');
  await choose(dispatcher, '处理负责人', '吴建平');
  await choose(dispatcher, '验收人员', '陈志刚');
  await submit(dispatcher);

  await take(handler, '待处理', TEXT);
  await handler.front.getByLabel('处理补充说明').fill('已上锁');
  await submit(handler);

  await take(dispatcher, '待验收', TEXT);
  await dispatcher.front.getByText('验收不通过').tap();
  await dispatcher.front.getByLabel('验收意见').fill('锁是坏的');
  await submit(dispatcher);

  await take(handler, '待处理', TEXT);
  await expect(handler.front.getByText('锁是坏的')).toBeVisible();
  await handler.front.getByLabel('处理补充说明').fill('已换新锁');
  await submit(handler);
  await take(dispatcher, '待验收', TEXT);
  await submit(dispatcher);
});
