import { expect, test } from './app.ts';

test('ten thousand persons are searched, found by their initials and ticked, with few of them in the document', async ({
  phone,
}) => {
  const { page } = phone;
  const names = ['安然', '白露', '单雄信', '张三', '赵四'];
  const rows = Array.from({ length: 10_000 }, (_, index) => ({
    id: `person-${index}`,
    name: `${names[index % names.length]}${index}`,
    positionName: '教师',
  }));
  await phone.signIn('principal');
  await phone.answerNext({
    path: '/v1/domain/user/simpleSelect',
    body: { status: 0, data: { rows, total: rows.length } },
  });
  await phone.open('UserSelectPage', { type: 1, checkList: [{ id: 'person-3', name: '张三3' }] });
  const { front } = phone;

  await front.getByRole('button', { name: 'S', exact: true }).tap();
  await expect(front.getByText('单雄信2', { exact: true })).toBeVisible();
  expect(await front.getByRole('checkbox').count()).toBeLessThan(100);

  await front.getByRole('searchbox').fill('张三3');
  await expect(front.getByRole('checkbox').first()).toBeChecked();
  for (let index = 1; index <= 10; index++) await front.getByRole('checkbox').nth(index).check();
  await front.getByRole('button', { name: '完成' }).tap();
  await expect(page.getByRole('status')).toHaveText('最多只能选择10个选项');
  await front.getByRole('checkbox').nth(10).uncheck();
  await front.getByRole('button', { name: '完成' }).tap();
  await expect(page.getByRole('tablist')).toBeVisible();
});

test('a tick takes an area with all below it, and a search opens what it finds', async ({ phone }) => {
  await phone.signIn('principal');
  await phone.open('AreaSelectPage');
  const { front } = phone;
  const tick = (name: string) => front.getByRole('checkbox', { name, exact: true });

  await tick('教学楼').check();
  await front.getByRole('button', { name: '教学楼' }).tap();
  await expect(tick('一楼')).toBeChecked();
  await tick('一楼').uncheck();
  await expect(tick('教学楼')).toBeChecked();

  await front.getByRole('searchbox').fill('配电');
  await expect(front.getByRole('checkbox')).toHaveCount(1);
  await front.getByRole('searchbox').fill('不存在的地方');
  await expect(front).toContainText('没有数据');
});
