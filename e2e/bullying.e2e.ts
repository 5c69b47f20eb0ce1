import { expect, test, type Phone } from './app.ts';
import { choose } from './stages.ts';

const STORY = '孩子在操场被三个同学推倒，饭卡被抢走';
const REPORTS = '/v1/app/bullyReport';

async function send({ front, page }: Phone, button = '提交'): Promise<void> {
  await front.getByRole('button', { name: button, exact: true }).tap();
  await expect(page.getByRole('status')).toHaveText('提交成功');
}

async function pickArea({ front }: Phone, area: string): Promise<void> {
  await front.getByRole('button', { name: '欺凌区域' }).tap();
  await front.getByRole('searchbox').fill(area);
  await front.getByRole('button', { name: `选择${area}` }).tap();
}

async function speak({ front, page }: Phone): Promise<void> {
  await front.getByRole('button', { name: '按住说话' }).hover();
  await page.mouse.down();
  await expect(page.getByText('请说话...')).toBeVisible();
  await page.waitForTimeout(2100);
  await page.mouse.up();
  await expect(front.getByRole('button', { name: '播放语音' })).toBeVisible();
}

test('a report with a voice note is returned, corrected and settled, and its reporter sees how far it is', async ({
  phone: parent,
  phoneOf,
}) => {
  test.slow();
  const [dispatcher, principal] = [await phoneOf('director'), await phoneOf('principal')];
  const dispatch = async (text: string) => {
    await dispatcher.front.getByRole('tab', { name: '待分派' }).tap();
    await dispatcher.front.getByRole('button', { name: text }).tap();
    await choose(dispatcher, '化解负责人', '周明远');
    await dispatcher.front.getByLabel('化解欺凌建议').fill('先联系双方家长');
    await send(dispatcher);
    await dispatcher.expectPage('BullyingTodoPage', {});
  };
  const settle = async (text: string, outcome: string, account: string) => {
    await principal.front.getByRole('tab', { name: '待化解' }).tap();
    await principal.front.getByRole('button', { name: text }).tap();
    await expect(principal.front.getByText('先联系双方家长')).toBeVisible();
    await principal.front.getByText(outcome, { exact: true }).tap();
    await principal.front.getByLabel('情况说明').fill(account);
    await send(principal);
    await principal.expectPage('BullyingTodoPage', {});
  };

  await parent.signIn('parent');
  await parent.open('BullyingPage');
  await parent.front.getByRole('button', { name: '手动上报' }).tap();
  await pickArea(parent, '田径场');
  await parent.front.getByLabel('欺凌文字描述').fill(STORY);
  await speak(parent);
  await send(parent, '确定提交');
  const row = parent.front.getByRole('button', { name: STORY });
  await expect(row).toContainText('未查看');

  await dispatcher.open('BullyingTodoPage');
  await expect(dispatcher.front.getByRole('tab', { name: '待分派' })).toHaveText('待分派 2');
  await dispatch(STORY);
  await parent.front.getByRole('tab', { name: '全部' }).tap();
  await expect(row).toContainText('已查看');

  await principal.open('BullyingTodoPage');
  await settle(STORY, '退回', '请补充是哪几位同学');
  await row.tap();
  await expect(parent.front.getByText('请补充是哪几位同学')).toBeVisible();
  await parent.front.getByRole('button', { name: '修改上报' }).tap();
  await expect(parent.front.getByRole('button', { name: '播放语音' })).toBeVisible();
  await parent.front.getByLabel('欺凌文字描述').fill(`${STORY}，是五年级2班的`);
  await send(parent, '确定提交');
  await parent.expectPage('BullyingDetailPage', {});
  await expect(parent.front.getByText('五年级2班')).toBeVisible();
  await parent.device('back');

  await dispatch('五年级2班');
  await settle('五年级2班', '已化解', '饭卡已归还，三人当面道歉');
  await parent.front.getByRole('tab', { name: '全部' }).tap();
  await expect(row).toContainText('已化解');

  // The platform keeps what it is sent, also what the app doesn't know.
  const last = (await parent.requests(`${REPORTS}/dealwith`)).at(-1)?.body;
  expect(last).toMatchObject({ checkView: true, updateTime: null, anonymous: false, state: 'COMPLETED' });
  expect(last.proccess).toMatchObject({ processState: 'DEFUSE', defuseId: 'primary-principal' });
  expect(last.serialNo).toMatch(/^QL/);
  expect(last.voidUrl).toContain('http');
});
