/*
 * Plays leave requests through from the parent's form to the teacher's decision, mostly with two
 * phones open at once so that an action on one must show on the other. The steps of a test build
 * on each other, because the service keeps what the earlier steps sent. Two tests open a page on
 * one phone before the other phone changes the request, which makes the open page out of date on
 * purpose. The last two tests queue prepared replies and look at the request body or at the
 * messages of the form instead.
 */
import { expect, test, type Phone } from './app.ts';
import { attach } from './steps.ts';

const SERVICE = '/v1/appapi/studentvacateInfo';
const CHILDREN = '/v1/app/school/getStudentByPatriarch';
/** The leave that the first journey requests. The samples are on other days. */
const ROW = /2099\/03\/02/;

/**
 * An array passed to `toHaveText` must match in number and order too, so comparing these titles
 * checks the whole history of a request, not just its latest step.
 */
const stepTitles = ({ front }: Phone) => front.getByRole('listitem').locator('strong');
/**
 * The filter by text keeps the badges of other to-do entries out of the count.
 */
const todoCount = ({ front }: Phone) => front.locator('.todo').filter({ hasText: '请假审批' }).locator('.badge');

/**
 * The list with its tabs must already be in front, since this neither opens nor reloads a page.
 */
async function openFrom(phone: Phone, tab: string): Promise<void> {
  await phone.front.getByRole('tab', { name: tab }).tap();
  await phone.tap(ROW);
}

test('a teacher rejects a child’s leave, grants it after it was resubmitted, and cancels it', async ({
  phone: mother,
  phoneOf,
}) => {
  // Triples the time limit, because one journey covers two phones and four decisions or
  // submissions in a row.
  test.slow();
  const { front } = mother;
  await mother.signIn('mother');
  await mother.open('LeavePage');
  await mother.tap('我要请假');
  // The form must show the class teacher of whichever child was chosen last. The order matters:
  // the second child stays selected, so the request that follows is his.
  for (const [child, teacher] of [
    ['顾思琪', '徐佳怡班主任'],
    ['顾俊杰', '林晓燕班主任'],
  ] as const) {
    await mother.tap('请假学生');
    await mother.answer(child);
    await expect(front.getByText(teacher)).toBeVisible();
  }
  await front.getByLabel('开始时间').fill('2099-03-02T08:00');
  await front.getByLabel('结束时间').fill('2099-03-02T11:30');
  await front.getByText('咳嗽').tap();
  await front.getByLabel('请假事由').fill('去医院复查，中午返校');
  await attach(mother, '挂号单.png');
  await mother.tap('提交');
  await expect(front.getByRole('button', { name: ROW })).toContainText('待审批');

  const teacher = await phoneOf('teacher');
  // The new request and one that was already waiting make 2. After the rejection below, the count
  // must drop to 1.
  await expect(todoCount(teacher)).toHaveText('2');
  await teacher.tap('请假审批');
  await teacher.tap(ROW);
  await expect(teacher.front.getByRole('button', { name: '图片1' })).toBeVisible();
  await teacher.front.getByLabel('审批意见').fill('当天有测试，请改到下午');
  await teacher.tap('拒绝');
  await teacher.answer('确定');
  // A decision leads back to the list. Waiting for its heading first matters, because the row
  // would also be absent from other pages and the next check would then prove nothing.
  await expect(teacher.front.getByRole('heading', { name: '请假审批' })).toBeVisible();
  await expect(teacher.front.getByRole('button', { name: ROW })).toHaveCount(0);
  await teacher.device('back');
  await expect(todoCount(teacher)).toHaveText('1');

  // The mother's phone still shows the list from her first submission, so changing the tab is
  // enough to reach the rejected request.
  await openFrom(mother, '审批拒绝');
  await expect(front.getByText('当天有测试，请改到下午')).toBeVisible();
  await mother.tap('重新提交');
  await front.getByLabel('开始时间').fill('2099-03-02T09:00');
  await mother.tap('提交');
  await expect(front.getByRole('heading', { name: '请假记录' })).toBeVisible();

  await teacher.open('LeaveApprovalPage');
  await openFrom(teacher, '待审批');
  // The reason typed for the rejection belongs to the earlier round. It must not be filled in
  // again when the teacher decides on the resubmitted request.
  await expect(teacher.front.getByLabel('审批意见')).toHaveValue('');
  await teacher.tap('通过');
  await teacher.answer('确定', '确认同意');
  await openFrom(teacher, '已审批');
  await teacher.tap('撤销');
  await teacher.front.getByLabel('撤销说明').fill('家长来电，改期');
  await teacher.tap('确定');
  await expect(teacher.front.getByText('家长来电，改期')).toBeVisible();

  await openFrom(mother, '已撤销');
  await expect(front.getByText('家长来电，改期')).toBeVisible();
  // Resubmitting adds to the history instead of replacing it: request, rejection, second request,
  // approval and cancellation give five steps.
  await expect(stepTitles(mother)).toHaveText(['待审批', '审批拒绝', '待审批', '审批同意', '已撤销']);
});

test('granting leave that was resubmitted or withdrawn meanwhile shows a message and the new request or state', async ({
  phone: parent,
  phoneOf,
}) => {
  // The teacher's detail page has to be open before the parent resubmits. Opened later, it would
  // load the new request straight away and there would be no conflict to show.
  const teacher = await phoneOf('teacher');
  await teacher.open('LeaveApprovalDetailPage', { id: 'leave-1' });
  await parent.signIn('parent');
  await parent.open('LeavePage');
  await parent.tap('顾雨桐');
  await parent.tap('重新提交');
  await parent.answer('确定');
  // This new end time is what the teacher's page must show after the conflict, as proof that it
  // loaded the new request.
  await parent.front.getByLabel('结束时间').fill('2099-03-02T11:30');
  await parent.tap('提交');
  await expect(parent.front.getByRole('heading', { name: '请假记录' })).toBeVisible();

  await teacher.front.getByLabel('审批意见').fill('好好休息');
  await teacher.tap('通过');
  await teacher.answer('确定');
  // The first attempt grants nothing. The page loads the new request but keeps the opinion already
  // typed, so the teacher can read the change and tap again.
  await teacher.expectToast('该请假已重新提交，请查看');
  await expect(teacher.front.getByText('2099/03/02 11:30')).toBeVisible();
  await expect(teacher.front.getByLabel('审批意见')).toHaveValue('好好休息');

  await parent.tap('顾雨桐');
  await parent.tap('撤销');
  await parent.answer('确定');
  await parent.expectToast('撤销成功');
  await expect(parent.front.getByText('没有数据')).toBeVisible();

  // By now the parent has withdrawn the request, so this attempt fails as well. The page then
  // shows the final state and no longer offers the button.
  await teacher.tap('通过');
  await teacher.answer('确定');
  await teacher.expectToast('处理失败，请重试');
  // Resubmitting a request that is still waiting withdraws it first. That gives 待审批 and 已撤销 for
  // the old round, then the same pair for the new one.
  await expect(stepTitles(teacher)).toHaveText(['待审批', '已撤销', '待审批', '已撤销']);
  await expect(teacher.front.getByRole('button', { name: '通过' })).toHaveCount(0);
});

test('resubmitting leave that was granted meanwhile shows a message and keeps the form', async ({
  phone: parent,
  phoneOf,
}) => {
  const { front } = parent;
  await parent.signIn('parent');
  // The parent's form is opened and edited while the request is still undecided. The approval
  // comes afterwards, so only sending the form can reveal it.
  await parent.open('LeaveDetailPage', { id: 'leave-1' });
  await parent.tap('重新提交');
  await parent.answer('确定');
  await front.getByLabel('请假事由').fill('还在发烧，再休息两天');

  const teacher = await phoneOf('teacher');
  await teacher.open('LeaveApprovalDetailPage', { id: 'leave-1' });
  await teacher.tap('通过');
  await teacher.answer('确定');
  await teacher.expectToast('操作成功');

  await parent.tap('提交');
  await parent.answer('确认', '该请假已审批同意');
  // The refusal must not cost the parent the typed text, so the form stays open with it.
  await expect(front.getByLabel('请假事由')).toHaveValue('还在发烧，再休息两天');
  await parent.device('back');
  // Two steps only: the refused resubmission has left no trace in the history.
  await expect(stepTitles(parent)).toHaveText(['待审批', '审批同意']);
});

test('for a teacher who is also a parent, notifications and to-dos about leave open in the right relation', async ({
  phone,
}) => {
  const { front } = phone;
  await phone.signIn('teacher');
  await phone.open('HomePage');
  // Binds two more memberships to the teacher's account, which makes the same person a parent at
  // one school and a teacher at another. Each binding must be back on the home page before the
  // next scan starts.
  for (const member of ['primary-mother', 'middle-teacher']) {
    await phone.scan(`quillon:bind:${member}`);
    await phone.tap('添加绑定');
    await phone.expectPage('HomePage', {});
  }
  await phone.device('back');

  await phone.tapNotification('leave', 'leave-2');
  await expect(front.getByText('参加区里的围棋比赛')).toBeVisible();
  await phone.device('back');

  await phone.tap('切换学校');
  await phone.tap('方静怡 家长');
  // A locator is looked up anew at each use, so this one constant serves for the several pages
  // opened below.
  const grant = front.getByRole('button', { name: '通过' });
  // The parent membership is in use at this moment. The notification is for the approver, so it
  // must still open the page with the button for granting.
  await phone.tapNotification('leaveApro', 'leave-1');
  await expect(grant).toBeVisible();
  await phone.device('back');
  await phone.open('NotificationPage');
  await phone.tap('顾雨桐的家长提交了病假申请');
  await expect(grant).toBeVisible();
  // The first step back leaves the request, the second leaves the list of notifications.
  await phone.device('back');
  await phone.device('back');
  await todoCount(phone).tap();
  await phone.tap('顾雨桐 待审批');
  await grant.tap();
  await phone.answer('确定');
  await phone.expectToast('操作成功');
  // This is the teacher's pupil at the middle school, not her child of the same name.
  await phone.tap('顾俊杰 待审批');
  await expect(grant).toBeVisible();
});

test('a resubmitted request keeps all fields that were not changed', async ({ phone }) => {
  const { front } = phone;
  await phone.signIn('mother');
  // Holds values that the form doesn't show, such as `number` and `extra`, along with nulls. The
  // save request must return them unless the form has a reason to change them.
  const leave = {
    id: 41,
    userId: 'primary-class-1-pupil-4',
    state: 'REFUSED',
    processState: 'REFUSED',
    remark: '请改期',
    startTime: 1804032027,
    endTime: 1804060859,
    vacateCategory: 'absenceLeave',
    vacateCause: '比赛',
    disease: null,
    auditor: null,
    number: 'QJ-41',
    extra: { a: null },
  };
  // Every attachment with an address is shown as a picture, whatever the address ends with.
  const vacatePics = ['/photo.heic', '/photo?size=9'].map((vacatePic) => ({ vacatePic }));
  // The entry without an address must yield no picture, so three entries show as two, and only
  // those two are sent back.
  const picList = [...vacatePics, { vacatePic: null }];
  const detail = { vacateInfo: leave, picList, processList: null, userList: null, disease: null, owner: null };
  // Replies must be queued before the page opens, since opening it sends the request. This one
  // covers the first load only.
  await phone.answerNext({ path: `${SERVICE}/41`, body: { code: 200, result: detail } });
  await phone.answerNext({ path: `${SERVICE}/save`, body: { code: 200 } });
  await phone.open('LeaveDetailPage', { id: '41' });
  await expect(front.getByRole('button', { name: /^图片/ })).toHaveCount(2);
  await phone.tap('重新提交');
  await expect(front.getByText('林晓燕班主任')).toBeVisible();
  await expect(front.getByRole('button', { name: /^图片/ })).toHaveCount(2);
  await front.getByLabel('请假事由').fill('围棋比赛');
  await phone.tap('提交');
  await expect.poll(() => phone.requests(`${SERVICE}/save`)).toHaveLength(1);
  const [{ body } = { body: undefined }] = await phone.requests(`${SERVICE}/save`);
  const { ownerId } = body.studentVacateInfo;
  expect(ownerId).toBe('primary-teacher');
  // Besides the edited reason, the state returns to CREATED, the old process state is emptied, a
  // null disease becomes an empty text, and the child's class and grade are added.
  expect(body).toEqual({
    studentVacateInfo: {
      ...leave,
      state: 'CREATED',
      processState: '',
      vacateCause: '围棋比赛',
      disease: '',
      ownerId,
      name: '顾俊杰',
      studentNo: '20250104',
      classId: 'primary-class-1',
      className: '一年级1班',
      gradeId: 'primary-一年级',
      gradeIdName: '一年级',
    },
    vacatePics,
  });
  // No list is open, so the form leads back to the detail page, which loads again.
  await expect.poll(() => phone.requests(`${SERVICE}/41`)).toHaveLength(2);
});

test('the leave form names missing fields and can reload the children', async ({ phone }) => {
  const { front } = phone;
  await phone.signIn('mother');
  // Each call expects exactly one problem, so the sequence of calls below also fixes the order in
  // which the form checks its fields.
  const submit = async (problem: string) => {
    await phone.tap('提交');
    await phone.answer('确认', problem);
  };
  await phone.answerNext({ path: CHILDREN, drop: true });
  await phone.open('LeaveAddPage');
  await expect(front.getByText('网络连接失败，请重试')).toBeVisible();
  await submit('请选择请假人');
  // The only child is selected without a tap: the next problem is no longer the missing child but
  // the class without a teacher.
  await phone.answerNext({ path: CHILDREN, body: { code: 200, result: [{ id: 1, name: '顾小满', owner: null }] } });
  await phone.tap('重新加载');
  await expect(front.getByText('顾小满')).toBeVisible();
  await submit('班级未设置班主任');

  await phone.device('back');
  // The leave passed in names a child who isn't among the mother's children. Its `ownerId` alone
  // must not count as a choice, so the form asks for the child again.
  await phone.open('LeaveAddPage', { obj: { id: '1', userId: 'elsewhere', ownerId: 'primary-teacher' } });
  await expect(front.getByText('请选择您的孩子')).toBeVisible();
  await submit('请选择请假人');
  await phone.tap('请假学生');
  await phone.answer('顾俊杰');
  await front.getByLabel('开始时间').fill('2099-03-02T08:00');
  await expect(front.getByText('2099/03/02 08:00')).toBeVisible();
  await submit('请选择请假结束时间');
  // One minute before the start is refused. The same minute, 08:00 to 08:00, passes, because the
  // next complaint is about the illness.
  await front.getByLabel('结束时间').fill('2099-03-02T07:59');
  await submit('请假开始时间不能大于结束时间');
  await front.getByLabel('结束时间').fill('2099-03-02T08:00');
  await front.getByText('病假').tap();
  await submit('请选择病症');
  // Changing the category drops the need for an illness, so the reason is the next missing field.
  await front.getByText('事假').tap();
  await submit('请输入请假事由');

  await phone.device('back');
  // A null result means that no child is bound. It must lead to that hint and not to the message
  // about a failed connection.
  await phone.answerNext({ path: CHILDREN, body: { code: 200, result: null } });
  await phone.open('LeaveAddPage');
  await expect(front.getByText('您还未绑定孩子账号')).toBeVisible();
});
