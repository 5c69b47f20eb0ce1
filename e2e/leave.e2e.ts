import { expect, test, type Phone } from './app.ts';

const SERVICE = '/v1/appapi/studentvacateInfo';
const RED = 'iVBORw0KGgoAAAANSUhEUgAAAAgAAAAICAIAAABLbSncAAAAEUlEQVR4nGM4ISeHFTEMLQkAkL9BAbKfPiIAAAAASUVORK5CYII=';
const CAUSE = '去医院复查视力，中午返校';
let shots = 0;
const shot = (phone: Phone, name: string) => phone.page.waitForTimeout(300).then(() => phone.page.screenshot({ path: `/tmp/leave-shots/${String(++shots).padStart(2, '0')}-${name}.png` }));

/** The steps that a request shows, as "who · what". */
const steps = ({ front }: Phone) => front.getByRole('listitem').locator('.grow');
/** The row of the to-do tab. */
const todo = ({ front }: Phone) => front.getByRole('button', { name: /请假审批/ });

async function answer({ page }: Phone, button = '确定'): Promise<void> {
  await page.getByRole('alertdialog').getByRole('button', { name: button }).tap();
}

test('leave is asked for, refused, asked for again, granted and cancelled', async ({ phone: mother, phoneOf }) => {
  test.slow();
  const { front, page } = mother;
  await mother.signIn('mother');
  await mother.open('LeavePage');
  await shot(mother, 'list');

  await front.getByRole('button', { name: '我要请假' }).tap();
  await shot(mother, 'form');
  await front.getByRole('button', { name: '请假学生' }).tap();
  await shot(mother, 'children');
  await page.getByRole('button', { name: /^顾/ }).last().tap();
  await expect(front.getByText('徐佳怡班主任')).toBeVisible();
  await front.getByRole('button', { name: '请假学生' }).tap();
  await page.getByRole('button', { name: /^顾/ }).first().tap();
  await expect(front.getByText('林晓燕班主任')).toBeVisible();
  await front.getByLabel('开始时间').fill('2027-03-02T08:00');
  await front.getByLabel('结束时间').fill('2027-03-02T11:30');
  await front.getByText('咳嗽').tap();
  await front.getByLabel('请假事由').fill(CAUSE);
  await mother.device('pick', [{ name: '挂号单.png', type: 'image/png', base64: RED }]);
  await front.getByRole('button', { name: '添加图片' }).tap();
  await page.getByRole('button', { name: '从相册选取' }).tap();
  await expect(front.getByRole('button', { name: '图片1', exact: true })).toBeVisible();
  await shot(mother, 'form-filled');
  await front.getByRole('button', { name: '提交' }).tap();
  await expect(page.getByRole('status')).toHaveText('保存成功');
  await shot(mother, 'saved');

  const teacher = await phoneOf('teacher');
  await expect(todo(teacher)).toContainText('2');
  await shot(teacher, 'todo');
  await todo(teacher).tap();
  await shot(teacher, 'todo-list');
  await teacher.front.getByRole('button', { name: /咳嗽|顾/ }).first().tap();
  await shot(teacher, 'approval');
  await teacher.front.getByLabel('审批意见').fill('当天有测试，请改到下午');
  await teacher.front.getByRole('button', { name: '拒绝' }).tap();
  await shot(teacher, 'ask');
  await answer(teacher);
  await expect(teacher.page.getByRole('status')).toHaveText('操作成功');
  await shot(teacher, 'refused');
  await expect(teacher.front.getByRole('heading', { name: '请假审批' })).toBeVisible();
  await shot(teacher, 'todo-list-after');

  await front.getByRole('tab', { name: '审批拒绝' }).tap();
  await shot(mother, 'refused-list');
  await front.getByRole('button', { name: /2027\/03\/02/ }).tap();
  await shot(mother, 'detail-refused');
  await front.getByRole('button', { name: '重新提交' }).tap();
  await shot(mother, 'resubmit');
  await front.getByRole('button', { name: '提交' }).tap();
  await expect(front.getByRole('heading', { name: '请假记录' })).toBeVisible();
  await shot(mother, 'list-after');

  await teacher.device('back');
  await teacher.open('LeaveApprovalPage');
  await shot(teacher, 'approvals');
  await teacher.front.getByRole('button', { name: /2027\/03\/02/ }).tap();
  await teacher.front.getByRole('button', { name: '通过' }).tap();
  await answer(teacher);
  await shot(teacher, 'passed');
  await teacher.front.getByRole('tab', { name: '已审批' }).tap();
  await shot(teacher, 'approved-list');
  await teacher.front.getByRole('button', { name: /2027\/03\/02/ }).tap();
  await shot(teacher, 'approved');
  await teacher.front.getByRole('button', { name: '撤销' }).tap();
  await teacher.front.getByRole('textbox').fill('家长来电，改期');
  await shot(teacher, 'cancel');
  await teacher.front.getByRole('button', { name: '确定' }).tap();
  await shot(teacher, 'cancelled');
  await expect(teacher.front.getByText('家长来电，改期')).toBeVisible();

  await front.getByRole('tab', { name: '已撤销' }).tap();
  await front.getByRole('button', { name: /2027\/03\/02/ }).tap();
  await shot(mother, 'detail-cancelled');
  void [SERVICE, steps];
});
