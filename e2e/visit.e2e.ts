/*
 * Follows visits and invitations through their states, as seen by visitors and by the staff who
 * receive them. A table drives the tests of single states, and the other tests play whole stories,
 * some of them on two phones where one user's step changes what the other sees. Most checks read
 * the state tag and the footer buttons of the visit page in front. The stories change the records
 * as they go, so later counts and states depend on the earlier steps.
 */
import { expect, test, type Person, type Phone } from './app.ts';
import { fillVisitor } from './steps.ts';

const ORDER = '/v1/app/order';
const BOOKINGS = '/v1/app/selfOrder';

const stateTag = ({ front }: Phone) => front.locator('.tag');
const footerButtons = ({ front }: Phone) => front.locator('ion-footer').getByRole('button');

/**
 * Each step asks for confirmation, so the tap alone doesn't carry it out.
 */
async function takeStep(phone: Phone, step: string): Promise<void> {
  await phone.tap(step);
  await phone.answer('确定');
}

/**
 * `id` 1 stands for the record `visit-1`. `label` is the text of the state tag, `text` appears
 * somewhere on the page, and `steps` names all footer buttons in their order, so an empty list
 * means that there are none.
 */
type VisitView = [id: number, label: string, text: string, steps: string[]];
/**
 * The same visit can offer different steps to each side: for `visit-1`, the mother can cancel,
 * while the teacher can refuse or agree.
 */
const VISIT_PAGES: [Person, string, VisitView[]][] = [
  [
    'mother',
    'AccessManagementDetailPage',
    [
      [1, '待回复', '想了解孩子最近的数学学习情况', ['取消预约']],
      [2, '未到访', '请向门岗保安核验您的证件号或手机号', ['返回预约列表']],
      [4, '已到访', '您已经签离，欢迎下次来访。', []],
      [5, '拒绝来访', '预约失败', ['删除预约记录']],
      [6, '已过期', '您可以再次进行预约。', ['删除预约记录', '再次预约']],
      [7, '已取消', '当面提交转班申请', []],
    ],
  ],
  [
    'teacher',
    'AccessStaffDetailPage',
    [
      [1, '待回复', '想了解孩子最近的数学学习情况', ['拒绝来访', '同意来访']],
      [3, '访问中', '到访时间', ['返回预约列表']],
      [5, '拒绝来访', '预约失败', ['删除预约记录']],
      [6, '已过期', '过期时间', []],
    ],
  ],
  [
    'teacher',
    'AccessInviteDetailPage',
    [
      [11, '未到访', '访客需向门岗保安核验证件号或手机号', ['取消邀请', '返回预约列表']],
      [12, '已过期', '您可以再次进行邀请', ['删除邀请单', '重新邀请']],
      [13, '已到访', '访客已经签离', ['删除邀请记录']],
      [14, '已取消', '心理健康讲座', []],
      [15, '访问中', '访客已到访', ['返回预约列表']],
    ],
  ],
];
for (const [person, page, views] of VISIT_PAGES) {
  test(`${page} shows the state of each visit and the steps that the ${person} can take`, async ({ phone }) => {
    await phone.signIn(person);
    for (const [id, state, text, steps] of views) {
      await phone.open(page, { id: `visit-${id}` });
      await expect(stateTag(phone)).toHaveText(state);
      await expect(phone.front.getByText(text).first()).toBeVisible();
      // Given a list, `toHaveText` compares the number and the order of the buttons too, so an
      // extra button fails the test.
      await expect(footerButtons(phone)).toHaveText(steps);
      await phone.device('back');
    }
  });
}

test('a notification opens a visit, and a cancelled visit can’t be granted', async ({ phone: mother, phoneOf }) => {
  const teacher = await phoneOf('teacher');
  // The teacher opens the visit before the mother cancels it. The teacher's page therefore still
  // offers to grant it, which the later steps rely on.
  await teacher.tapNotification('accessStaf', 'visit-1');
  await expect(stateTag(teacher)).toHaveText('待回复');
  await mother.signIn('mother');
  await mother.tapNotification('accessPar', 'visit-1');
  await takeStep(mother, '取消预约');
  await expect(mother.front.getByText('您的预约已取消')).toBeVisible();
  await mother.device('back');
  await expect(stateTag(mother)).toHaveText('已取消');

  await takeStep(teacher, '同意来访');
  // The service refuses the outdated step, and the page then takes over the new state and loses
  // its buttons, even before the message is confirmed.
  await expect(teacher.page.getByRole('alertdialog')).toContainText('该预约已取消、过期或回复');
  await expect(stateTag(teacher)).toHaveText('已取消');
  await expect(footerButtons(teacher)).toHaveCount(0);
  await teacher.answer('确认');

  // A granted visit shows its new state even if it can't be reloaded.
  const principal = await phoneOf('principal');
  await principal.open('AccessStaffDetailPage', { id: 'visit-10' });
  await principal.answerNext({ path: `${ORDER}/visit-10`, drop: true });
  await takeStep(principal, '同意来访');
  await expect(stateTag(principal)).toHaveText('未到访');
});

test('after a lost reply, granting a visit again sends no second request', async ({ phone }) => {
  // The service first sends no permissions, so the visits have no buttons until the app restarts.
  await phone.answerNext({ path: '/v1/relation/findDomainUserPerms', body: { status: 0, data: {} } });
  await phone.signIn('teacher');
  await phone.open('AccessInviteDetailPage', { id: 'visit-12' });
  await expect(stateTag(phone)).toHaveText('已过期');
  await expect(footerButtons(phone)).toHaveCount(0);
  await phone.open('AccessStaffDetailPage', { id: 'visit-1' });
  await expect(stateTag(phone)).toHaveText('待回复');
  await expect(footerButtons(phone)).toHaveCount(0);
  await phone.start();
  await phone.open('AccessStaffDetailPage', { id: 'visit-1' });
  await expect(stateTag(phone)).toHaveText('待回复');
  // The first request reaches the service and only its reply is lost, so the visit is granted
  // without the app knowing. The reload is dropped as well, which keeps the page from finding out
  // until the next attempt.
  await phone.answerNext({ path: `${ORDER}/updateStatus`, lose: true });
  await phone.answerNext({ path: `${ORDER}/visit-1`, drop: true });
  await takeStep(phone, '同意来访');
  await expect(phone.page.getByText('网络连接失败，请重试')).toBeVisible();
  await takeStep(phone, '同意来访');
  await expect(stateTag(phone)).toHaveText('未到访');
  // Two attempts led to one request, because the second attempt found the visit already granted.
  expect(await phone.requests(`${ORDER}/updateStatus`)).toHaveLength(1);
});

const row = ({ front }: Phone, text: string | RegExp) => front.getByRole('button', { name: text });
const todoCount = ({ front }: Phone) => front.locator('.todo').filter({ hasText: '预约管理' }).locator('.badge');

test('visits are booked, granted and refused, and booked again after they expire', async ({
  phone: mother,
  phoneOf,
}) => {
  // Triples the time limit, as this story runs through many pages on two phones.
  test.slow();
  const { front } = mother;
  await mother.signIn('mother');
  await mother.open('AccessManagementPage');
  await mother.tap('来访预约');
  await front.getByPlaceholder('请输入被访者手机号码').fill('13800000002');
  await expect(front.getByText('林晓燕')).toBeVisible();
  await fillVisitor(mother, '您的', '商量春游安排');
  await mother.tap('提交');
  await expect(front.getByText('您已预约成功')).toBeVisible();

  // The form keeps the visitor's data, but not the host.
  await mother.tap('继续预约');
  await expect(front.getByPlaceholder('请输入被访者手机号码')).toHaveValue('');
  await front.getByPlaceholder('请输入被访者手机号码').fill('13800000002');
  await front.getByLabel('来访事由').fill('送雨伞');
  await mother.tap('提交');
  await mother.tap('查看预约详情');
  await expect(stateTag(mother)).toHaveText('待回复');
  await mother.device('back');
  // Both bookings of this test are for this date, which also tells them apart from the visits that
  // existed before.
  await expect(row(mother, /2099\/03\/02/)).toHaveCount(2);

  const teacher = await phoneOf('teacher');
  // One visit was waiting already and two were just booked. After both are answered below, the
  // count is back to 1.
  await expect(todoCount(teacher)).toHaveText('3');
  await teacher.tap('预约管理');
  // `left` is the number of new bookings that remain in the list after the answer: one after the
  // refusal, none after the grant.
  for (const [answer, state, left] of [
    ['拒绝来访', '拒绝来访', 1],
    ['同意来访', '未到访', 0],
  ] as const) {
    await row(teacher, /2099\/03\/02/)
      .first()
      .tap();
    await takeStep(teacher, answer);
    await expect(stateTag(teacher)).toHaveText(state);
    await teacher.device('back');
    await expect(row(teacher, /2099\/03\/02/)).toHaveCount(left);
  }
  await teacher.device('back');
  await expect(todoCount(teacher)).toHaveText('1');

  await front.getByRole('tab', { name: '已回复' }).tap();
  await mother.tap(/未到访.*2099\/03\/02/);
  await expect(front.getByText('有效期截止到：2099/03/02 09:35')).toBeVisible();
  // Tapping the host's name offers their phone number in a dialog, which is cancelled here.
  await mother.tap('林晓燕');
  await mother.answer('取消', '13800000002');
  await mother.tap('返回预约列表');

  await front.getByRole('tab', { name: '已过期' }).tap();
  await mother.tap(/林晓燕 已过期/);
  await mother.tap('再次预约');
  // Only the time is filled in, as the form takes the other values from the expired booking.
  await front.getByLabel('到访时间').fill('2099-03-03T16:00');
  await mother.tap('提交');
  await expect(front.getByText('您已预约成功')).toBeVisible();
  await mother.tap('返回');
  await front.getByRole('tab', { name: '全部' }).tap();
  await mother.tap(/2099\/03\/03/);
  await takeStep(mother, '取消预约');
  await expect(front.getByText('您的预约已取消')).toBeVisible();
  await mother.device('back');
  await expect(row(mother, /2099\/03\/03/)).toContainText('已取消');
});

test('invitations are sent, cancelled, and sent again after they expire', async ({ phone: teacher }) => {
  const { front } = teacher;
  await teacher.signIn('teacher');
  await teacher.open('AccessStaffPage');
  await front.getByRole('tab', { name: '我邀请的' }).tap();
  await teacher.tap('新建邀请');
  await fillVisitor(teacher, '访客', '检查校车');
  // While the invitation is being sent, a notification opens visit-1. The new invitation then opens above visit-1, and
  // going back from the invitation leads to the list, not to visit-1.
  await teacher.answerNext({ path: ORDER, delay: 500 });
  await teacher.tap('确定邀请');
  await teacher.tapNotification('accessStaf', 'visit-1');
  // This tap has to wait for the new invitation to open: the button 取消邀请 belongs to invitations,
  // not to `visit-1`, which is in front until then.
  await takeStep(teacher, '取消邀请');
  await expect(stateTag(teacher)).toHaveText('已取消');
  await teacher.device('back');
  await expect(row(teacher, '魏长青')).toContainText('已取消');

  await front.getByRole('tab', { name: '已过期' }).tap();
  await teacher.tap(/胡敏 已过期/);
  await teacher.tap('重新邀请');
  await front.getByLabel('到访时间').fill('2099-03-04T10:00');
  await teacher.tap('确定邀请');
  await expect(stateTag(teacher)).toHaveText('未到访');
  await expect(front.getByText('2099/03/04 10:00')).toBeVisible();
  await teacher.device('back');
  // The tab of expired invitations is still selected. It is empty now, so the invitation that was
  // sent again no longer counts as expired.
  await expect(front.getByText('没有数据')).toBeVisible();
});

test('going back skips a form that was sent; an unfinished form stays open below a tapped notification', async ({
  phone,
}) => {
  test.slow();
  const { front } = phone;
  await phone.signIn('mother');
  await phone.open('AccessManagementDetailPage', { id: 'visit-6' });
  // Each way of going back gets its own booking, since the form has to be sent again for each. All
  // of them must lead to the expired visit and not to the form.
  for (const back of phone.backActions()) {
    await phone.tap('再次预约');
    await front.getByLabel('到访时间').fill('2099-03-02T09:05');
    await phone.tap('提交');
    await expect(front.getByText('您已预约成功')).toBeVisible();
    await back();
    await expect(stateTag(phone)).toHaveText('已过期');
  }

  await phone.open('AccessManagementPage');
  await phone.tap('来访预约');
  await front.getByLabel('来访事由').fill('商量春游安排');
  await phone.tapNotification('accessPar', 'visit-2');
  await phone.tap('返回预约列表');
  // The text typed before the notification is still there, so the form was kept open and not built
  // anew.
  await expect(front.getByLabel('来访事由')).toHaveValue('商量春游安排');
  await phone.open('DangerReportPage');
  await phone.tapNotification('accessPar', 'visit-2');
  await expect(stateTag(phone)).toHaveText('未到访');
  await phone.device('back');
  await expect(front.getByRole('heading', { name: '隐患上报' })).toBeVisible();
});

test('deleting a visit shows a message and removes the visit from the lists', async ({ phone: mother, phoneOf }) => {
  const teacher = await phoneOf('teacher');
  await teacher.open('AccessStaffPage');
  await teacher.tap('已拒绝');
  await takeStep(teacher, '删除预约记录');
  await teacher.expectToast('删除成功');
  await expect(row(teacher, '已拒绝')).toHaveCount(0);
  await expect(teacher.front.getByRole('heading', { name: '预约管理' })).toBeVisible();

  await mother.signIn('mother');
  await mother.open('AccessManagementPage');
  await mother.tap('已过期');
  await takeStep(mother, '删除预约记录');
  await expect(mother.front.getByText('您的预约已删除')).toBeVisible();
  await mother.device('back');
  // The cancelled visit shows that the list has loaded. Without this check, the next one could
  // pass on a list that is still empty.
  await expect(row(mother, '已取消')).toBeVisible();
  await expect(row(mother, /已过期|预约失败/)).toHaveCount(0);
});

test('a tapped notification opens a visit in the role that the visit needs, and the selected role stays', async ({
  phone,
}) => {
  const { page } = phone;
  // The locator is tied to the message page, so it reads the selected role there and not from a
  // header on another page.
  const head = page.locator('app-message-page app-school-head');
  const countRequests = async () => (await phone.requests(`${ORDER}/getCountByReservation`)).length;
  await phone.signIn('principal');
  const mother = { type: 'patriarch', userId: 'primary-mother', userName: '方静怡' };
  // Binding the mother's relation gives the principal a second role in the same school. The role
  // selected before stays selected.
  await phone.open('RelationBindPage', { data: { scene: 'bind', domain: 'primary', params: mother } });
  await phone.tap('添加绑定');
  await expect(head).toContainText('周明远 教师');

  await phone.tapNotification('accessPar', 'visit-2');
  await expect(stateTag(phone)).toHaveText('未到访');
  await phone.device('back');
  await expect(head).toContainText('周明远 教师');
  // Opening a visit as the parent and going back must not count as a change of role, which would
  // request the number of visits once more.
  expect(await countRequests(), 'requests for the count of visits').toBe(1);

  await phone.tap('切换学校');
  await phone.tap('方静怡');
  await expect(head).toContainText('方静怡 家长');
  // The reverse case: a parent is selected, but this visit can only be granted as staff.
  await phone.tapNotification('accessStaf', 'visit-10');
  await takeStep(phone, '同意来访');
  await expect(stateTag(phone)).toHaveText('未到访');
  await phone.device('back');
  await expect(head).toContainText('方静怡 家长');
});

test('the pages after a booking stay in its school, even if another school’s notification is tapped meanwhile', async ({
  phone,
}) => {
  const { front } = phone;
  // Delays the reply to `path` by a second, so that the notification of the middle school opens
  // before the result of `send` arrives. `path` must be the one that `send` requests. The page
  // with `text` then has to appear in front of the notification page.
  const sendBelowNotification = async (path: string, send: () => Promise<void>, text: string) => {
    await phone.answerNext({ path, delay: 1000 });
    await send();
    await phone.tapNotification('alarmNotify', '-1', 'middle');
    await phone.expectPage('NotificationPage', {});
    await expect(front.getByText(text)).toBeVisible();
  };
  await phone.signIn('parent');
  await phone.open('AccessManagementPage');
  await phone.tap('来访预约');
  await front.getByPlaceholder('请输入被访者手机号码').fill('13800000002');
  await expect(front.getByText('林晓燕')).toBeVisible();
  await fillVisitor(phone, '您的', '商量春游安排');
  await sendBelowNotification(BOOKINGS, () => phone.tap('提交'), '您已预约成功');
  await phone.tap('查看预约详情');
  await expect(stateTag(phone)).toHaveText('待回复');

  await sendBelowNotification(`${BOOKINGS}/updateStatus`, () => takeStep(phone, '取消预约'), '您的预约已取消');
  // The new form opens after a page of the middle school was in use. Finding the same host by
  // number again shows that it still asks the school of the booking.
  await phone.tap('重新预约');
  await front.getByPlaceholder('请输入被访者手机号码').fill('13800000002');
  await expect(front.getByText('林晓燕')).toBeVisible();
});
