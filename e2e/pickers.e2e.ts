/*
 * Browser tests for picking people and areas, and for rows that open a date picker. Each test
 * signs in as the principal, opens a page and acts on phone.front, the page currently on top.
 * Where a scenario needs special replies, they are queued with answerNext before the page that
 * requests them opens. Replies for the same path are used up in the order they were queued, so
 * that order is part of the scenario.
 */
import { expect, test } from './app.ts';

test('ten thousand people can be searched and ticked with few of them in the DOM', async ({ phone }) => {
  const { page } = phone;
  const names = ['安然', '白露', '单雄信', '张三', '赵四'];
  // The index makes each name unique: index 2 gives 单雄信2, and index 3 gives 张三3, the person
  // already chosen through checkList.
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

  // As a surname 单 is read Shan, so this person must be listed under S and not under D.
  await phone.tap(/^S$/);
  await expect(front.getByText('单雄信2', { exact: true })).toBeVisible();
  // count() doesn't wait, so the check for a visible name has to come first.
  expect(await front.getByRole('checkbox').count()).toBeLessThan(100);

  await front.getByRole('searchbox').fill('张三3');
  await expect(front.getByRole('checkbox').first()).toBeChecked();
  // The preselected 张三3 is box 0, so ticking boxes 1 to 10 makes 11 choices, one over the limit.
  // Unticking box 10 leaves exactly 10, which is accepted.
  for (let index = 1; index <= 10; index++) await front.getByRole('checkbox').nth(index).check();
  await phone.tap('完成');
  await phone.expectToast('最多只能选择10个选项');
  await front.getByRole('checkbox').nth(10).uncheck();
  await phone.tap('完成');
  await expect(page.getByRole('tablist')).toBeVisible();
});

test('people can be ticked while others are missing; only the failed request is repeated', async ({ phone }) => {
  const path = '/v1/domain/user/simpleSelect';
  const page = (...names: string[]) => ({
    status: 0,
    data: { rows: names.map((name) => ({ id: name, name })), total: 3 },
  });
  await phone.signIn('principal');
  // Two rows of a total of 3 make the picker ask for page 1. That request is dropped, and the
  // retry receives the third reply.
  await phone.answerNext({ path, body: page('安然', '白露') });
  await phone.answerNext({ path, drop: true });
  await phone.answerNext({ path, body: page('张三') });
  await phone.open('UserSelectPage', { type: 1 });
  const { front } = phone;
  await front.getByRole('checkbox', { name: '白露' }).check();
  await phone.tap('部分人员加载失败，点此重试');
  await expect(front.getByText('张三')).toBeVisible();
  await expect(front.getByRole('checkbox', { name: '白露' })).toBeChecked();
  expect((await phone.requests(path)).map(({ body }) => body.page)).toEqual([0, 1, 1]);
});

test('ticking an area ticks the areas in it, and a search shows only matching areas', async ({ phone }) => {
  const { front } = phone;
  // Without exact, a name that merely contains the text would match too.
  const tick = (name: string) => front.getByRole('checkbox', { name, exact: true });
  await phone.signIn('principal');
  // The search text is entered while the tree is delayed, and must still apply once the tree
  // arrives.
  await phone.answerNext({ path: '/v1/area/tree', delay: 1500 });
  await phone.open('AreaSelectPage', { area: [{ id: 'primary-area-4', name: '102教室' }] });
  await front.getByRole('searchbox').fill('后厨');
  await expect(tick('后厨')).toBeVisible();
  await phone.device('back');
  // Nothing is expanded by hand here, so a visible ticked box means that the page reveals the
  // given area itself.
  await phone.open('AreaSelectPage', { area: [{ id: 'primary-area-4', name: '102教室' }] });
  await expect(front.getByRole('checkbox', { checked: true })).toBeVisible();
  await phone.device('back');

  await phone.open('AreaSelectPage');

  await tick('教学楼').check();
  await phone.tap('教学楼');
  await expect(tick('一楼')).toBeChecked();
  // A tick is passed down to the areas inside, but unticking one of them doesn't untick the
  // parent.
  await tick('一楼').uncheck();
  await expect(tick('教学楼')).toBeChecked();

  await front.getByRole('searchbox').fill('配电');
  await expect(front.getByRole('checkbox')).toHaveCount(1);
  await front.getByRole('searchbox').fill('不存在的地方');
  await expect(front).toContainText('没有数据');
});

test('a tap beside the checkbox of a group ticks the group without expanding it', async ({ phone }) => {
  await phone.signIn('principal');
  await phone.open('AreaSelectPage');
  const box = phone.front.getByRole('checkbox', { name: '教学楼' });
  const { x, y } = (await box.boundingBox())!;
  // One tap lands left of the box and one to its right. The first ticks the group and the second
  // unticks it, hence the comparison with the state before each tap.
  for (const beside of [x - 10, x + 34]) {
    const before = await box.isChecked();
    await phone.page.touchscreen.tap(beside, y + 12);
    await expect(box).toBeChecked({ checked: !before });
  }
  await expect(phone.front.getByRole('button', { name: '教学楼' })).toHaveAttribute('aria-expanded', 'false');
});

test('a tap at either end of a date row opens the date picker', async ({ phone }) => {
  await phone.signIn('principal');
  await phone.page.evaluate(() => {
    // The stub counts calls on the input itself, so data-opened is "1" after the first tap and "2"
    // after the second. It lives in the current document and would be lost on a full reload.
    HTMLInputElement.prototype.showPicker = function () {
      this.dataset['opened'] = `${Number(this.dataset['opened'] ?? 0) + 1}`;
    };
  });
  for (const [page, name] of [
    ['WorkingMeetingAddPage', '会议开始时间'],
    ['SafetyWorkListPage', '开始时间'],
    ['AttendancePunchRulePage', '日期'],
  ] as const) {
    await phone.open(page);
    const field = phone.front.getByLabel(name);
    // Playwright looks up the inner locator inside each row, so it starts from the page and not
    // from front.
    const row = phone.front.locator('.row', { has: phone.page.getByLabel(name) });
    const { x, y, width, height } = (await row.boundingBox())!;
    await phone.page.touchscreen.tap(x + 20, y + height / 2);
    await phone.page.touchscreen.tap(x + width - 20, y + height / 2);
    await expect(field).toHaveAttribute('data-opened', '2');
  }
});
