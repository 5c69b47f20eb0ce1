import { expect, test, type Phone } from './app.ts';
import { pickArea, submit, take } from './stages.ts';

// eslint-disable-next-line @typescript-eslint/no-explicit-any
declare const service: (name: string) => Promise<any>;

/* Who belongs to two schools, or to one in two roles, acts in the one that the page in front is about. */

/** The school that the last request for a path was sent to, or as whom. */
const schoolOf = async (phone: Phone, path: string, name = 'domain') =>
  new URL((await phone.requests(path)).at(-1)?.url ?? '', phone.gateway.url).searchParams.get(name);

async function beginReport(phone: Phone): Promise<void> {
  await phone.signIn('supervisor');
  await phone.open('DangerListPage');
  await phone.tap('手动上报');
  await phone.front.getByLabel('隐患文字描述').fill('跑道边的井盖松动');
  await pickArea(phone, '田径场');
}

test('a report goes to the school in which it was begun, whatever was read in between', async ({ phone }) => {
  const { front } = phone;
  await beginReport(phone);
  const row = { type: 'BUSINESS', appBundleId: 'danger', recordId: 'danger-12', domain: 'middle', message: '请处理' };
  await phone.answerNext({ path: '/v1/notification/search', body: { status: 0, data: { rows: [row], total: 1 } } });
  await phone.tapNotification('danger', -1, 'primary');
  await phone.tap('请处理');
  await expect(front.getByText('窗户限位器失灵')).toBeVisible();
  await phone.device('back');
  await phone.device('back');
  await submit(phone);
  expect(await schoolOf(phone, '/v1/danger/create')).toBe('primary');
});

test('a report that is sent from under another school’s record goes to its own school', async ({ phone }) => {
  const { front } = phone;
  await beginReport(phone);
  await phone.tap(/^提交$/);
  await phone.tapNotification('danger', 'danger-12', 'middle');
  await expect(front.getByText('窗户限位器失灵')).toBeVisible();
  await phone.said('提交成功');
  expect(await schoolOf(phone, '/v1/danger/create')).toBe('primary');
  // the form can't be come back to, and the list below it has read the new report in its own school
  await expect(phone.page.locator('app-record-report-page')).toHaveCount(0);
  await phone.device('back');
  await expect(front.getByRole('button', { name: '跑道边的井盖松动' })).toBeVisible();
});

test('a notification about what is in front reads it again, and another school’s tasks open beside it', async ({
  phone,
}) => {
  await phone.signIn('supervisor');
  for (const domain of ['primary', 'middle']) {
    await phone.tapNotification('patrol', 'day', domain);
    await expect.poll(() => schoolOf(phone, '/v1/patrol/search/mine')).toBe(domain);
  }
  await phone.tapNotification('danger', 'danger-12', 'middle');
  await expect(phone.front.getByText('窗户限位器失灵')).toBeVisible();
  await phone.answerNext({ path: '/v1/danger/danger-12/read', drop: true });
  await phone.tapNotification('danger', 'danger-12', 'middle');
  await phone.said('加载失败：网络连接失败，请重试');
  // somebody has deleted it meanwhile
  await phone.answerNext({ path: '/v1/danger/danger-12/read', body: { status: 0, data: null } });
  await phone.tapNotification('danger', 'danger-12', 'middle');
  await phone.said('不存在该记录或已被删除');
  await phone.expectPage('PatrolListPage', { type: 'day' });

  // to-do lists are those of all schools: each row leads to another one than the row before
  for (const [list, taps, shown] of [
    ['BullyingTodoPage', ['孩子放学后'], '化解负责人:'],
    ['PatrolTodoPage', ['月巡查', '全校设备设施普查'], '负责人：葛振华'],
    ['BureauTodoPage', ['查看'], '防汛准备检查表'],
  ] as const) {
    await phone.open(list);
    for (const text of taps) await phone.front.getByText(text).first().tap();
    await expect(phone.front.getByText(shown)).toBeVisible();
  }
});

test('a code of a school that isn’t the user’s begins no report', async ({ phone }) => {
  const { page } = phone;
  await phone.signIn('teacher');
  await phone.open('DangerListPage');
  await phone.scan('quillon:area:middle-area-3', '扫码上报');
  await expect(page.getByText('不支持扫此类型二维码', { exact: true })).toBeVisible();
  await phone.answer('确定');
  await phone.expectPage('DangerListPage', {});
});

test('the records of a scanned area stay in their school when a code of another school leads elsewhere', async ({
  phone,
}) => {
  const { front } = phone;
  await phone.signIn('supervisor');
  await phone.scan('quillon:area:primary-area-27');
  await phone.expectPage('UserTaskPage', {});
  await phone.scan('quillon:equipment:middle-device-5-1');
  await phone.expectPage('EquipmentDetailPage', {});
  await phone.device('back');
  await phone.tap('燃气软管老化开裂');
  await expect(front.getByRole('heading', { name: '隐患分派' })).toBeVisible();
  await phone.device('back');

  // records of the other school take their place
  await phone.scan('quillon:area:middle-area-3');
  await phone.tap('全校设备设施普查');
  await expect(front.getByText('负责人：葛振华')).toBeVisible();
});

test('the user’s rights are read with every choice of a school, and once more before a scan leads nowhere', async ({
  phone,
}) => {
  const path = '/v1/relation/findDomainUserPerms';
  const asked = async () => (await phone.requests(path)).length;
  // at the start, after the choice, and after the camera was closed
  for (let lost = 0; lost < 3; lost++) await phone.answerNext({ path, drop: true });
  await phone.signIn('supervisor');
  await expect.poll(asked).toBe(1);
  await phone.tap('切换学校');
  await phone.tap('云溪市第三中学');
  await expect.poll(asked).toBe(2);
  await phone.scan('quillon:area:middle-area-3');
  await phone.tap('手动上报');
  await phone.expectPage('DangerReportPage', { area: { id: 'middle-area-3' } });
});

test('a repairer whom the school knows as a parent, too, repairs as a repairer, whatever leads there', async ({
  phone,
}) => {
  const { front, page } = phone;
  await phone.signIn('repairer');
  await page.evaluate(async () => {
    const account = await service('account');
    const parent = { domain: 'primary', domainUserId: 'primary-class-1-pupil-2-parent' };
    await account.api.platform('/profile-app/v1/relation/create', parent);
    await account.refreshDomain();
  });
  await phone.tap('切换学校');
  await page.locator('ion-modal').getByRole('button', { name: '家长' }).tap();
  const asParent = front.locator('app-school-head').getByText('家长');
  await expect(asParent).toBeVisible();
  await expect.poll(() => schoolOf(phone, '/v1/repair/search/allTodo', 'userId')).toBe('primary-repairer');

  const repair = async (record: string) => {
    await front.getByLabel('处理补充说明').fill('修好了');
    await submit(phone);
    await expect.poll(() => schoolOf(phone, `/v1/${record}/process`, 'userId')).toBe('primary-repairer');
  };
  await phone.tapNotification('equipment', 'repair-2');
  await repair('repair/repair-2');
  await expect(asParent).toBeVisible();

  await phone.scan('quillon:equipment:primary-device-7-1');
  await phone.tap('查看报修进度');
  await repair('repair/repair-3');
  await phone.device('back');
  await expect(asParent).toBeVisible();

  await phone.scan('quillon:area:primary-area-32');
  await expect(front.getByRole('button', { name: '食堂和配电房每周检查' })).toBeVisible();
  await phone.device('back');

  await phone.open('DangerTodoPage');
  await take(phone, '待处理', '消火栓被储物柜挡住');
  await repair('danger/danger-2');
});
