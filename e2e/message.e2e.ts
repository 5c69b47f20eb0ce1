import { PEOPLE, expect, test, type Phone } from './app.ts';
import { submit } from './steps.ts';

const DANGERS = '/v1/danger/search/allTodo';

/**
 * Expects this number of dangers. The badges of the tab "待办" and of the app's icon must show the total number of
 * to-dos. The rows "快捷处理" repeat to-dos and don't count.
 */
async function expectTodoCounts(phone: Phone, dangers: number): Promise<void> {
  const rows = phone.page.locator('.todo').filter({ hasNotText: '快捷处理' });
  await expect(rows.filter({ hasText: '隐患排查' }).locator('.badge')).toHaveText(`${dangers}`);
  const tab = phone.page.getByRole('tab', { name: '待办' }).locator('.badge');
  const differences = async () => {
    const counts = await rows.locator('.badge').allTextContents();
    const sum = counts.reduce((total, count) => total + Number(count), 0);
    return [Number(await tab.textContent()) - sum, (await phone.page.evaluate<number>('browserDevice.badge')) - sum];
  };
  await expect.poll(differences).toEqual([0, 0]);
}

test('selecting another school changes the title, the apps and the school of later requests', async ({ phone }) => {
  const { page } = phone;
  // The reply for the first school arrives after the second one was selected.
  await phone.answerNext({ path: DANGERS, body: { status: 0, data: { totalNum: 77 } }, delay: 1500 });
  await phone.signIn('supervisor');
  await expect.poll(async () => (await phone.requests(DANGERS)).length).toBe(1);
  const late = page.waitForResponse(/domain=primary.*allTodo|allTodo.*domain=primary/);
  await phone.tap('切换学校');
  await page.getByPlaceholder('搜索').fill('第三');
  await phone.tap('云溪市第三中学');
  await expect(page.getByRole('heading', { name: '云溪市第三中学' })).toBeVisible();
  await late;
  // The counts cover both schools, like the to-do lists.
  await expectTodoCounts(phone, 5);
  expect((await phone.requests(DANGERS)).at(-1)?.url).toContain('domain=middle&userId=middle-supervisor');

  await phone.tab('应用');
  await expect(phone.front.getByRole('heading', { name: '云溪市第三中学' })).toBeVisible();
  const apps = '/v1/application/getRoleAppTree/middle-supervisor-relation';
  await expect.poll(async () => (await phone.requests(apps)).length).toBe(1);
  // Outside its tab, `MessagePage` is closed by the back key.
  await phone.open('MessagePage');
  await phone.device('back');
  await phone.expectPage('AppsPage', {});
});

test('the to-do counts follow new reports and reports that are taken back', async ({ phone }) => {
  const { gateway } = phone;
  await phone.signIn('dispatcher');
  await expectTodoCounts(phone, 5);

  const body = JSON.stringify({ phone: PEOPLE.teacher });
  const { token } = await (await fetch(`${gateway.url}/_test/session`, { method: 'POST', body })).json();
  const member = `access_token=${token}&domain=primary&userId=primary-teacher`;
  await fetch(`${gateway.url}/business/trouble-app/public/v1/danger/create?${member}`, {
    method: 'POST',
    body: JSON.stringify({
      state: 'CREATED',
      description: '一楼餐厅地面湿滑',
      areaIds: ['primary-area-27'],
      contactPhone: '',
    }),
  });
  await phone.device('push', 'message', { dataType: 'APP', appBundleId: 'danger', recordId: 'x', domain: 'primary' });
  await expectTodoCounts(phone, 6);

  await phone.scan('quillon:area:primary-area-27');
  const report = phone.front.locator('app-report-row', { hasText: '一楼餐厅地面湿滑' });
  await report.getByRole('button', { name: '撤销上报' }).tap();
  await phone.answer('确定');
  await expect(report).toBeHidden();
  await phone.device('back');
  await expectTodoCounts(phone, 5);

  await phone.scan('quillon:area:primary-area-3');
  await phone.front.getByLabel('隐患文字描述').fill('灯管松动');
  await submit(phone);
  await expectTodoCounts(phone, 6);
});

test('every scan button opens the scanned area or device, also on the page with an area’s records', async ({
  phone,
}) => {
  await phone.signIn('dispatcher');
  for (const name of ['待办', '应用', '我的'] as const) {
    await phone.tab(name);
    await phone.scan('quillon:area:primary-area-27');
    await phone.expectPage('UserTaskPage', { data: { area: { id: 'primary-area-27' } } });
    await phone.device('back');
  }
  await phone.scan('quillon:area:primary-area-27');
  await expect(phone.front.getByText('区域：后厨').first()).toBeVisible();
  await phone.scan('quillon:equipment:primary-device-5-1');
  await phone.expectPage('EquipmentDetailPage', { id: 'primary-device-5-1' });
  await phone.device('back');
  await phone.scan('quillon:area:primary-area-3');
  await phone.expectPage('DangerReportPage', { area: { id: 'primary-area-3', name: '101教室' } });
});

test('an area can be scanned if all services send the school’s id as a number', async ({ phone }) => {
  const relation = { id: 1, domainUserId: 'primary-dispatcher', domain: 7, userType: 'STAFF' };
  const code = { scene: 'area', domain: 7, params: { id: 'primary-area-3' } };
  const area = { id: 'primary-area-3', name: '101教室', codeSupport: 'DANGER' };
  await phone.answerNext({ path: '/v1/relation/find', body: { status: 0, data: [relation] } });
  await phone.answerNext({ path: '/v1/profile/qrscan', body: { status: 0, data: code } });
  await phone.answerNext({ path: '/v1/area/primary-area-3/readByIdentity', body: { status: 0, data: area } });
  await phone.answerNext({ path: '/v1/danger/search/todo', body: { status: 0, data: { rows: [] } } });
  await phone.signIn('dispatcher');
  await phone.scan('quillon:area:primary-area-3');
  await phone.expectPage('DangerReportPage', { area: { id: area.id, name: area.name } });
});

test('to-dos and messages can be reloaded after a failure; quick to-dos open their own list', async ({ phone }) => {
  const { page } = phone;
  const lost = { drop: true };
  await phone.answerNext({ path: '/v1/notification/search', ...lost });
  await phone.answerNext({ path: DANGERS, ...lost });
  await phone.signIn('dispatcher');
  await phone.expectToast('加载失败：网络连接失败，请重试');
  await phone.tap('部分待办未能更新');
  await expectTodoCounts(phone, 5);
  await phone.tap('消息加载失败');
  await expect(page.getByText('关于开展校园消防安全专项检查的通知')).toBeVisible();
  const reloaded = page.waitForResponse(/notification\/search/);
  await phone.leaveApp();
  await reloaded;
  await expect(page.getByRole('img', { name: '有新消息' })).toBeVisible();
  await phone.tap('隐患排查-快捷处理');
  await phone.expectPage('DangerTodoPage', { isQuick: true });
});

test('a user with several schools but none selected is asked to select one, and leaves a school that removes the user', async ({
  phone,
}) => {
  const { page } = phone;
  await phone.signIn('parent');
  await page.evaluate(() => localStorage.removeItem('currentRet'));
  await phone.answerNext({ path: '/v1/relation/find', drop: true });
  await phone.start();
  const back = phone.front.getByRole('button', { name: '返回' });
  await expect(page.getByText('网络连接失败，请重试')).toBeVisible();
  await expect(back).toBeVisible();
  await phone.tap('重新加载');
  await expect(page.getByRole('button', { name: '临江区实验小学' })).toBeVisible();
  await expect(back).toBeHidden();
  await phone.tap('临江区实验小学');
  await expect(page.getByRole('heading', { name: '临江区实验小学' })).toBeVisible();

  await page.evaluate(async () => (await service('account')).profile.setCurrentRet(null));
  await expect(page.locator('ion-modal')).toBeVisible();
  await phone.device('back');
  await phone.tap('选择学校');
  await phone.tap('云溪市第三中学');
  await expect(page.getByRole('heading', { name: '云溪市第三中学' })).toBeVisible();

  // The school removes the user.
  await page.evaluate(async () => {
    const { api, profile } = await service('account');
    await api.platform(`/profile-app/v1/relation/remove/${profile.currentRet().id}`);
  });
  await phone.answerNext({ path: '/v1/relation/find', drop: true });
  await phone.start();
  await phone.expectToast('网络连接失败，请重试');
  await phone.tab('应用');
  await expect(page.getByRole('heading', { name: '临江区实验小学' })).toBeVisible();
});

test('a notice shows its text and files, but no links or scripts', async ({ phone }) => {
  const message = {
    title: '防汛',
    message: `<p>请看 <a href="https://example.com/" target="_top">说明</a></p><img src="x" onerror="alert(1)" width="9">`,
  };
  const path = 'https://files.example/%E8%A1%A8.pdf?token=1';
  await phone.signIn('teacher');
  await phone.answerNext({
    path: '/v1/message/7/detail',
    body: {
      status: 0,
      data: {
        message,
        fileList: [
          { id: '1', name: '汛期.检查表.docx', path, size: 10_485_761 },
          { id: '2', name: '附件二' },
        ],
      },
    },
  });
  await phone.open('NotificationDetailPage', { id: 7 });
  await expect(phone.front.getByText('说明')).toBeVisible();
  await expect(phone.front.locator('[href], [onerror], [width]')).toHaveCount(0);
  await expect(phone.front.getByText('附件二')).toBeVisible();
  await phone.tap('1.【PDF】汛期.检查表.pdf');
  await phone.answer('确定', '文件过大无法预览 (10.00MB)，请先下载后查看');

  await phone.answerNext({ path: '/v1/message/8/detail', body: { status: 0, data: null } });
  await phone.open('NotificationDetailPage', { id: 8 });
  await expect(phone.front.getByText('该消息已被发布者删除')).toBeVisible();
});

test('after changing a report’s kind, going back opens the new kind’s list only if the user came from a list', async ({
  phone,
}) => {
  const { page } = phone;
  const area = { id: 'primary-area-27', name: '后厨' };
  const change = async (to: string) => {
    await phone.tap('上报应用类型');
    await phone.tap(to);
  };
  await phone.signIn('dispatcher');
  await phone.open('DangerTodoPage');
  await phone.open('DangerReportPage', { area });
  await change('设备报修');
  await phone.expectPage('RepairReportPage', { area });
  await expect(page.locator('app-record-list-page')).toBeHidden();
  await phone.device('back');
  await phone.expectPage('RepairListPage', {});
  await expect(phone.front.getByText('热水一直烧不开')).toBeVisible();
  await phone.device('back');

  await phone.open('RepairReportPage', { area });
  await change('隐患排查');
  await phone.expectPage('DangerReportPage', { area });
  await phone.device('back');
  await expect(page.getByRole('tab', { name: '待办' })).toBeVisible();
});
