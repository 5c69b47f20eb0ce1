/*
 * Checks that requests and pages act in the school and role of the record they belong to, for
 * users who have more than one. The tests open records through notifications, to-do lists and
 * scanned codes of different schools, then look at the page that results or at the `domain` or
 * `userId` in the last query sent to a service path. Steps within a test depend on each other,
 * because each one opens pages on top of those left by earlier steps. A reply set with
 * `answerNext` has to be prepared before the action that sends its request.
 */
import { expect, test, type Phone } from './app.ts';
import { openTodo, pickDangerArea, revoke, submit } from './steps.ts';

/* For users with several schools or roles, each page acts in its own school and role. */

const lastSchool = async (phone: Phone, path: string) => (await phone.lastQuery(path)).get('domain');
/**
 * A user has a separate id for each role in a school, such as `primary-repairer`, so this id tells
 * in which role a request was sent.
 */
const lastUser = async (phone: Phone, path: string) => (await phone.lastQuery(path)).get('userId');

/**
 * Fills in the form but doesn't send it, so that a test can open other pages above it before or
 * during the sending.
 */
async function beginReport(phone: Phone): Promise<void> {
  await phone.signIn('supervisor');
  await phone.open('DangerListPage');
  await phone.tap('手动上报');
  await phone.front.getByLabel('隐患文字描述').fill('跑道边的井盖松动');
  await pickDangerArea(phone, '田径场');
}

test('a report is sent to its own school, even after a record of another school was read', async ({ phone }) => {
  const { front } = phone;
  await beginReport(phone);
  // The row belongs to `middle`, while the notification tapped below is for `primary`. Reading it
  // brings another school into use between filling in the form and sending it.
  const row = { type: 'BUSINESS', appBundleId: 'danger', recordId: 'danger-12', domain: 'middle', message: '请处理' };
  await phone.answerNext({ path: '/v1/notification/search', body: { status: 0, data: { rows: [row], total: 1 } } });
  await phone.tapNotification('danger', -1, 'primary');
  await phone.tap('请处理');
  await expect(front.getByText('窗户限位器失灵')).toBeVisible();
  // The first step back leaves the record and the second leaves the messages, which uncovers the
  // unfinished form.
  await phone.device('back');
  await phone.device('back');
  await submit(phone);
  expect(await lastSchool(phone, '/v1/danger/create')).toBe('primary');
});

test('a report is sent to its own school, even if a record of another school opens on top of the form', async ({
  phone,
}) => {
  const { front } = phone;
  await beginReport(phone);
  // The button is tapped without waiting for the result, so that the notification of the other
  // school opens before the toast reports success.
  await phone.tap(/^提交$/);
  await phone.tapNotification('danger', 'danger-12', 'middle');
  await expect(front.getByText('窗户限位器失灵')).toBeVisible();
  await phone.expectToast('提交成功');
  expect(await lastSchool(phone, '/v1/danger/create')).toBe('primary');
  // The form has closed, and the list below it shows its own school's reports.
  await expect(phone.page.locator('app-record-report-page')).toHaveCount(0);
  await phone.device('back');
  await expect(front.getByRole('button', { name: '跑道边的井盖松动' })).toBeVisible();
});

test('notifications and to-dos open in their own school; a notification reloads an open record', async ({ phone }) => {
  await phone.signIn('supervisor');
  for (const domain of ['primary', 'middle']) {
    await phone.tapNotification('patrol', 'day', domain);
    // In the second round, the last query still says `primary` until the new list sends its own
    // request, so the value has to be polled.
    await expect.poll(() => lastSchool(phone, '/v1/patrol/search/mine')).toBe(domain);
  }
  await phone.tapNotification('danger', 'danger-12', 'middle');
  await expect(phone.front.getByText('窗户限位器失灵')).toBeVisible();
  // The record is already open, so the toast about the failed request can only appear if the
  // second tap reads the record again.
  await phone.answerNext({ path: '/v1/danger/danger-12/read', drop: true });
  await phone.tapNotification('danger', 'danger-12', 'middle');
  await phone.expectToast('加载失败：网络连接失败，请重试');
  // The record was deleted after it was opened.
  await phone.answerNext({ path: '/v1/danger/danger-12/read', body: { status: 0, data: null } });
  await phone.tapNotification('danger', 'danger-12', 'middle');
  await phone.expectToast('不存在该记录或已被删除');
  // The page of the deleted record has closed, which uncovers the patrol list that the loop above
  // opened.
  await phone.expectPage('PatrolListPage', { type: 'day' });

  // The lists show to-dos of all schools. Each to-do opened here belongs to another school than the one before.
  for (const [list, taps, shown] of [
    ['BullyingTodoPage', ['孩子放学后'], '化解负责人:'],
    ['PatrolTodoPage', ['月巡查', '全校设备设施普查'], '负责人：葛振华'],
    ['BureauTodoPage', ['查看'], '防汛准备检查表'],
  ] as const) {
    await phone.open(list);
    // The taps follow each other through nested lists: for `PatrolTodoPage`, first the group 月巡查
    // and then the to-do in it.
    for (const text of taps) await phone.front.getByText(text).first().tap();
    await expect(phone.front.getByText(shown)).toBeVisible();
  }
});

test('scanning an area of a school that the user doesn’t belong to opens no report form', async ({ phone }) => {
  const { page } = phone;
  await phone.signIn('teacher');
  await phone.open('DangerListPage');
  await phone.scan('quillon:area:middle-area-3', '扫码上报');
  await expect(page.getByText('不支持扫此类型二维码', { exact: true })).toBeVisible();
  await phone.answer('确定');
  await phone.expectPage('DangerListPage', {});
});

test('the records of a scanned area open in their own school, also after a scan in another school', async ({
  phone,
}) => {
  const { front } = phone;
  await phone.signIn('supervisor');
  await phone.scan('quillon:area:primary-area-27');
  await phone.expectPage('UserTaskPage', {});
  // This scan opens a page of the middle school above the rows of the primary school, so the row
  // tapped after going back is opened after another school was in use.
  await phone.scan('quillon:equipment:middle-device-5-1');
  await phone.expectPage('EquipmentDetailPage', {});
  await phone.device('back');
  await phone.tap('燃气软管老化开裂');
  await expect(front.getByRole('heading', { name: '隐患分派' })).toBeVisible();
  await phone.device('back');

  // `UserTaskPage` stays open and replaces its rows with those of the other school.
  await phone.scan('quillon:area:middle-area-3');
  await phone.tap('全校设备设施普查');
  await expect(front.getByText('负责人：葛振华')).toBeVisible();
});

test('permissions that failed to load are requested again before a report', async ({ phone }) => {
  const path = '/v1/relation/findDomainUserPerms';
  const requestCount = async () => (await phone.requests(path)).length;
  // The requests for permissions fail at the start, after the selection of the school, and when the scanner closes.
  for (let lost = 0; lost < 3; lost++) await phone.answerNext({ path, drop: true });
  await phone.signIn('supervisor');
  // Waiting for each count makes sure that every prepared failure meets the request it is meant
  // for. The third failure is then left for the scan, and the form can only open after one more
  // request that succeeds.
  await expect.poll(requestCount).toBe(1);
  await phone.tap('切换学校');
  await phone.tap('云溪市第三中学');
  await expect.poll(requestCount).toBe(2);
  await phone.scan('quillon:area:middle-area-3');
  await phone.tap('手动上报');
  await phone.expectPage('DangerReportPage', { area: { id: 'middle-area-3' } });
});

test('a repairer who is also a parent always repairs as a repairer', async ({ phone }) => {
  const { front, page } = phone;
  await phone.signIn('repairer');
  // Gives the signed-in repairer a second relation in the same school, as a parent.
  // `refreshDomain` has to follow, so that the app knows the new role before the test selects it.
  await page.evaluate(async () => {
    const account = await service('account');
    await account.api.platform('/profile-app/v1/relation/create', {
      profileId: account.profile.user().id,
      domain: 'primary',
      domainUserId: 'primary-class-1-pupil-2-parent',
      name: '谢志强',
      userType: 'patriarch',
      state: 'ENABLED',
    });
    await account.refreshDomain();
  });
  await phone.tap('切换学校');
  await page.locator('ion-modal').getByRole('button', { name: '家长' }).tap();
  const asParent = front.locator('app-school-head').getByText('家长');
  await expect(asParent).toBeVisible();
  await expect.poll(() => lastUser(phone, '/v1/repair/search/allTodo')).toBe('primary-repairer');

  // Expects an open repair form. `record` is the middle part of the service path:
  // `repair/repair-2` leads to `/v1/repair/repair-2/process`.
  const repair = async (record: string) => {
    await front.getByLabel('处理补充说明').fill('修好了');
    await submit(phone);
    await expect.poll(() => lastUser(phone, `/v1/${record}/process`)).toBe('primary-repairer');
  };
  await phone.tapNotification('equipment', 'repair-2');
  await repair('repair/repair-2');
  // The repair was sent as the repairer, but the role that the user selected must not change with
  // it.
  await expect(asParent).toBeVisible();

  await phone.scan('quillon:equipment:primary-device-7-1');
  await phone.tap('查看报修进度');
  await repair('repair/repair-3');
  await phone.device('back');
  await expect(asParent).toBeVisible();

  await phone.scan('quillon:area:primary-area-32');
  await phone.expectPage('UserTaskPage', {});
  await expect(front.getByRole('button', { name: '食堂和配电房每周检查' })).toBeVisible();
  // The request to revoke a guard's report is sent as a repairer. Afterwards, the page acts as the parent again.
  await phone.scan('quillon:area:primary-area-24');
  await revoke(phone);
  await phone.expectToast('您没有对应操作权限');
  await phone.tap('手动上报');
  await phone.expectPage('BullyingAddPage', {});
  await phone.device('back');
  await phone.device('back');

  await phone.open('DangerTodoPage');
  await openTodo(phone, '待处理', '消火栓被储物柜挡住');
  await repair('danger/danger-2');
});
