/*
 * Takes repairs through the app's pages: one from a scan to its acceptance, one rejected while
 * another user is accepting it, then a filter and two unusual replies. The first two tests let
 * several phones act on one record, so the order of steps across the phones matters. Replies
 * prepared with `answerNext` are set up before the step that requests them.
 */
import { expect, test } from './app.ts';
import { completeRecord, historyOf, submit, submitAfterChange } from './steps.ts';

const TEXT = '压力表指针不在绿区';

test('a scanned device is reported and repaired', async ({ phone: teacher, phoneOf }) => {
  // Triples the time limit, because three phones take turns here.
  test.slow();
  const dispatcher = await phoneOf('dispatcher');
  const handler = await phoneOf('repairer');
  await teacher.signIn('teacher');
  await teacher.tab('应用');
  // If there are no open repairs, the service may leave out the list.
  await teacher.answerNext({ path: '/v1/repair/search/todo', body: { status: 0 } });
  await teacher.scan('quillon:equipment:primary-device-1-1');
  await teacher.tap('我要报修');
  // The scan has already chosen the device, so the user can't change it.
  await expect(teacher.front.getByRole('button', { name: '设备名称' })).toBeDisabled();
  await teacher.front.getByLabel('设备报修文字描述').fill(TEXT);
  await submit(teacher);
  const next = teacher.front.getByRole('button', { name: '查看报修进度' });
  // Waits until the report has gone through, so that the others find it when they open their
  // lists.
  await expect(next).toBeVisible();

  await dispatcher.open('RepairTodoPage');
  await handler.open('RepairTodoPage');
  await completeRecord([dispatcher, handler], TEXT, async () => undefined);
  const pickers = await dispatcher.requests('/v1/domain/user/simpleSelect');
  // Compares the whole list in order: people are looked up once for the handling and once for the
  // acceptance, each time by another permission.
  expect(pickers.map(({ body }) => body.permission)).toEqual([
    'equipment.record:process',
    'equipment.record:acceptance',
  ]);

  // This button has been on screen since before the others began, yet it must lead to the finished
  // history.
  await next.tap();
  expect(await historyOf(teacher)).toEqual(['上报信息', '已分派', '已处理', '已处理', '已处理', '已验收']);
});

test('an acceptance is sent only after its user has seen that the work was rejected and done again', async ({
  phone,
  phoneOf,
}) => {
  const colleague = await phoneOf('dispatcher');
  const handler = await phoneOf('repairer');
  await phone.signIn('principal');
  await phone.open('RepairDetailPage', { id: 'repair-4' });
  // Typed before the colleague rejects the work, so this page is out of date when it is submitted.
  await phone.front.getByLabel('验收意见').fill('不漏了');

  await colleague.open('RepairDetailPage', { id: 'repair-4' });
  await colleague.front.getByText('验收不通过').tap();
  await submit(colleague);
  await handler.open('RepairDetailPage', { id: 'repair-4' });
  await handler.front.getByLabel('处理补充说明').fill('只关了总阀，还要换管');
  await submit(handler);

  await submitAfterChange(phone, '只关了总阀，还要换管');
  // Leaves out the first request. Exactly one more must follow, as `toMatchObject` also compares
  // the length of arrays, and it still carries the text typed at the start.
  const [, ...accepted] = await phone.requests('/v1/repair/repair-4/accept');
  expect(accepted).toMatchObject([{ body: { acceptDescription: '不漏了' } }]);
});

test('the repair list can be filtered by device', async ({ phone }) => {
  const reports = phone.front.locator('app-report-row');
  await phone.signIn('dispatcher');
  await phone.open('RepairListPage');
  // Both reports must be there first, or the single row below would not prove that the filter
  // works.
  await expect(reports).toHaveCount(2);
  await phone.tap('筛选');
  await phone.tap('设备名称');
  await phone.tap('饮水机');
  await phone.tap('搜索');
  await expect(reports).toHaveText([/热水一直烧不开/]);
});

test('a device of an unknown kind still shows its repairs', async ({ phone }) => {
  await phone.signIn('dispatcher');
  // The device has nothing but an id: neither a name nor a kind.
  const record = { id: '7', state: 'CREATED', description: TEXT, deviceItem: { id: 'primary-device-5-1' } };
  await phone.answerNext({ path: '/v1/repair/7/read', body: { status: 0, data: record } });
  const repairs = [{ description: '换过滤芯', state: 'COMPLETED' }];
  await phone.answerNext({ path: '/v1/device/item/primary-device-5-1/history', body: { status: 0, data: repairs } });
  await phone.open('RepairDetailPage', { id: '7' });
  await phone.front.getByRole('tab', { name: '上报' }).tap();
  await phone.tap('设备信息与维修记录');
  await expect(phone.front.getByText('换过滤芯')).toBeVisible();
});

test('a failed search for the devices of a scanned area shows an error', async ({ phone }) => {
  await phone.signIn('teacher');
  await phone.answerNext({ path: '/v1/device/primary/primary-area-4/list', drop: true });
  await phone.open('RepairReportPage', { area: { id: 'primary-area-4', name: '102教室' } });
  await phone.expectToast('网络连接失败，请稍后再试');
});
