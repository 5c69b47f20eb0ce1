import { expect, test, type Person, type Phone } from './app.ts';

const ORDER = '/v1/app/order';

const label = ({ front }: Phone) => front.locator('.tag');
const buttons = ({ front }: Phone) => front.locator('ion-footer').getByRole('button');

async function take({ front, page }: Phone, step: string): Promise<void> {
  await front.getByRole('button', { name: step }).tap();
  await page.getByRole('alertdialog').getByRole('button', { name: '确定' }).tap();
}

const tapNotification = (phone: Phone, appBundleId: string, recordId: string) =>
  phone.device('push', 'notificationOpened', { dataType: 'APP', appBundleId, recordId, domain: 'primary' });

type Sight = [id: number, label: string, said: string, steps: string[]];
const SIGHTS: [Person, string, Sight[]][] = [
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
for (const [person, page, sights] of SIGHTS) {
  test(`${person} sees on ${page} where a visit stands and what can be done`, async ({ phone }) => {
    await phone.signIn(person);
    for (const [id, state, said, steps] of sights) {
      await phone.open(page, { id: `visit-${id}` });
      await expect(label(phone)).toHaveText(state);
      await expect(phone.front.getByText(said).first()).toBeVisible();
      await expect(buttons(phone)).toHaveText(steps);
      await phone.device('back');
    }
  });
}

test('an answer shows at once, a late one says why it is void, and a tapped notification opens its order', async ({
  phone: mother,
  phoneOf,
}) => {
  const teacher = await phoneOf('teacher');
  await tapNotification(teacher, 'accessStaf', 'visit-1');
  await expect(label(teacher)).toHaveText('待回复');
  await mother.signIn('mother');
  await tapNotification(mother, 'accessPar', 'visit-1');
  await take(mother, '取消预约');
  await expect(mother.front.getByText('您的预约已取消')).toBeVisible();
  await mother.device('back');
  await expect(label(mother)).toHaveText('已取消');

  await take(teacher, '同意来访');
  await expect(teacher.page.getByRole('alertdialog')).toContainText('该预约已取消、过期或回复');
  await expect(label(teacher)).toHaveText('已取消');
  await expect(buttons(teacher)).toHaveCount(0);
  await teacher.page.getByRole('button', { name: '确定' }).tap();

  const principal = await phoneOf('principal');
  await principal.open('AccessStaffDetailPage', { id: 'visit-10' });
  await principal.answerNext({ path: `${ORDER}/visit-10`, drop: true });
  await take(principal, '同意来访');
  await expect(label(principal)).toHaveText('未到访');
});
