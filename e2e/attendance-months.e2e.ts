/*
 * Checks the attendance pages for parents, staff and the principal against the gateway's sample
 * data. Most journeys fix the browser's clock at a school morning in the previous month, so the
 * pages open on a month whose days are all over. Expected dates are derived from that same moment,
 * and counts are compared with the entries or class rows on the page instead of fixed numbers.
 * Replies that are dropped or refused show what stays on the page after a failure.
 */
import { schoolDays } from '../gateway/calendar.ts';
import { expect, test, type Phone } from './app.ts';

const now = new Date();
/**
 * The first days of the previous and the current month. In January, month -1 becomes December of
 * the year before.
 */
const [start, end] = [-1, 0].map((months) => new Date(now.getFullYear(), now.getMonth() + months).getTime());
/** 7:30 on the last school day of the previous month. In UTC, this is still the day before. */
const morning = schoolDays({ start: start!, end: end! }).at(-1)! + 7.5 * 3_600_000;
/**
 * Shifts the time by the eight hours of China's time zone before `toISOString` writes it in UTC.
 * 7:30 on the 30th in China is 23:30 on the 29th in UTC; with the shift, the text gives the 30th.
 */
const day = new Date(morning + 8 * 3_600_000).toISOString().slice(0, 10);
/**
 * "2026-01-30" becomes "2026年01月".
 */
const month = `${day.slice(0, 4)}年${day.slice(5, 7)}月`;

const CHILD_MONTH = '/v1/appapi/attendancerecord/getData';
const TILES = ['迟到', '早退', '旷课', '未签', '请假'];

/**
 * Expects that no filter is set, and leaves the page that way. For each label, the number on the
 * tile must equal the number of entries listed after a tap.
 */
async function expectCountsToMatchEntries({ front }: Phone): Promise<void> {
  for (const label of TILES) {
    // Requiring digits makes the tap wait for real figures, because a tile without data shows "–".
    const tile = front.getByRole('button', { name: new RegExp(`^\\d+ ${label}$`) });
    const count = parseInt(await tile.innerText(), 10);
    await tile.tap();
    await expect(front.getByRole('button', { name: `${count} ${label}`, pressed: true })).toBeVisible();
    await expect(front.locator('.entry')).toHaveCount(count);
    for (const entry of await front.locator('.entry').all()) await expect(entry).toContainText(label);
    // The second tap removes the filter. Without it, the next round would start from a filtered
    // list.
    await tile.tap();
    await expect(front.getByText('出勤天数')).toBeVisible();
  }
}

test('a parent sees each child’s attendance for a month and the details of a punch', async ({ phone }) => {
  const { page } = phone;
  // The time is fixed before the app loads, so the page opens on the month of `morning`. Timers
  // keep running.
  await page.clock.setFixedTime(morning);
  await phone.signIn('mother');
  await phone.open('AttendancePunchChildPage');
  await expect(phone.front.getByText(month)).toBeVisible();
  await expect(phone.front.getByText('顾俊杰')).toBeVisible();
  await expectCountsToMatchEntries(phone);

  // The month and the filter are kept for the other child.
  await phone.front.getByRole('button', { name: '迟到' }).first().tap();
  await phone.tap('切换孩子');
  await expect(page.getByRole('radio', { name: '顾俊杰' })).toBeChecked();
  await page.getByRole('radio', { name: '顾思琪' }).check();
  // Prepared before the confirmation, because that tap sends the request for the other child.
  await phone.answerNext({ path: CHILD_MONTH, drop: true });
  await phone.tap('确定');
  await expect(phone.front.getByText('顾思琪')).toBeVisible();
  await expect(phone.front.getByText('网络连接失败，请重试')).toBeVisible();
  // The old child's count must give way to a dash, while the filter stays pressed.
  await expect(phone.front.getByRole('button', { name: '– 迟到', pressed: true })).toBeVisible();
  await phone.tap('重新加载');
  await expect(phone.front.getByRole('button', { name: /^\d+ 迟到$/, pressed: true })).toBeVisible();
  // Reads the repeated request: it must still carry the month, such as "2026-01", and the filter
  // "迟到", which is sent as "2".
  const query = await phone.lastQuery(CHILD_MONTH);
  expect(query.get('attendanceDate')).toBe(day.slice(0, 7));
  expect(query.get('attendanceStatus')).toBe('2');
  // Clears the filter that was kept, as `expectCountsToMatchEntries` would otherwise switch it off
  // with its first tap.
  await phone.front.getByRole('button', { name: '迟到' }).first().tap();
  await expectCountsToMatchEntries(phone);

  const punch = phone.front.locator('button.entry').first();
  // Remembers the time from the list, so that the details can be checked for the same punch.
  const time = /\d\d:\d\d/.exec(await punch.innerText())![0];
  await punch.tap();
  await expect(phone.front.getByRole('heading', { name: '考勤详情' })).toBeVisible();
  await expect(phone.front.getByText('三年级1班')).toBeVisible();
  await expect(phone.front.getByText(time)).toBeVisible();
  await phone.device('back');

  // This time a reply arrives but reports a failure, which has its own message. The tabs must
  // remain usable.
  await phone.answerNext({ path: CHILD_MONTH, body: { code: 1001 } });
  await phone.front.getByRole('button', { name: '旷课' }).first().tap();
  await expect(phone.front.getByText('抱歉：获取数据失败')).toBeVisible();
  await expect(phone.front.getByRole('tablist')).toBeVisible();
});

test("a child's punch opens from the list of notifications and from a push notification", async ({ phone }) => {
  await phone.signIn('mother');
  await phone.open('NotificationPage');
  await phone.tap(/顾俊杰已于.*到校/);
  await expect(phone.front.getByText('到校签到')).toBeVisible();
  // Takes the record's id from the page that the list opened, so that the push notification leads
  // to the same punch.
  const { params } = await phone.device<{ params: { id: string } }>('front');
  await phone.device('back');
  await phone.device('back');
  await phone.tapNotification('childAtt', params.id);
  await expect(phone.front.getByText('一年级1班')).toBeVisible();
});

test('staff see their own or a pupil’s attendance on a page that parents can’t use', async ({ phone, phoneOf }) => {
  await phone.page.clock.setFixedTime(morning);
  await phone.signIn('teacher');
  await phone.open('AttendancePunchPersonalPage');
  await expect(phone.front.getByText(month)).toBeVisible();
  await expect(phone.front.getByText('教务处')).toBeVisible();
  await expectCountsToMatchEntries(phone);

  // A pupil passed in by the caller replaces the signed-in user, and `signTime` selects the month:
  // "2026-01-31" opens January 2026 despite the fixed clock.
  const userData = {
    domainUserId: 'primary-class-1-pupil-4',
    name: '顾俊杰',
    className: '一年级1班',
    bindType: '0',
    signTime: '2026-01-31',
  };
  await phone.open('AttendancePunchPersonalPage', { userData });
  await expect(phone.front.getByText('2026年01月')).toBeVisible();
  await expect(phone.front.getByText('一年级1班')).toBeVisible();

  // The second phone has its own browser context, so the teacher stays signed in on the first.
  const parent = await phoneOf('parent');
  await parent.open('AttendancePunchPersonalPage');
  await expect(parent.front.getByText('您没有对应操作权限')).toBeVisible();
  await expect(parent.front.getByText('迟到')).toBeHidden();
});

test('the attendance rates of a rule are shown by day, grade and class', async ({ phone }) => {
  const { page } = phone;
  await page.clock.setFixedTime(morning);
  await phone.signIn('principal');
  // The delay keeps the rules from arriving before the tab is tapped.
  await phone.answerNext({ path: '/v1/appapi/attendancesummary/distinct/date', delay: 1000 });
  await phone.open('AttendancePunchRulePage');
  const { front } = phone;
  await expect(front.getByText(day.replaceAll('-', '/'))).toBeVisible();
  // The tab is selected before the rules have loaded.
  await front.getByRole('tab', { name: '年级' }).tap();
  await expect(front.getByRole('heading', { name: '学生到离校考勤' })).toBeVisible();

  // The numbers of a grade are the sums of its classes.
  await phone.tap('年级');
  await phone.answer('三年级');
  const card = front.locator('app-point-card').first();
  await card.getByRole('button', { name: '班级明细' }).tap();
  await expect(card.getByRole('rowheader')).toHaveText(['三年级1班', '三年级2班']);
  const numbers = async (cells: string) => (await card.locator(cells).allInnerTexts()).map(Number);
  const cells = await numbers('tbody td');
  // The table has two classes with five figures each, read row by row. The grade's first figure
  // must therefore be `cells[0] + cells[5]`, and its last `cells[4] + cells[9]`.
  expect(await numbers('dd')).toEqual(cells.slice(0, 5).map((one, index) => one + cells[index + 5]!));

  // If the figures of the selected rule fail to load, those of the previous rule are hidden.
  await phone.answerNext({ path: '/v1/appapi/attendancesummary/rule-staff/detail', drop: true });
  await phone.tap('切换规则');
  await phone.answer('教职工考勤');
  await expect(front.getByText('网络连接失败，请重试')).toBeVisible();
  await expect(card).toBeHidden();
  await phone.tap('重新加载');
  await card.getByRole('button', { name: '部门明细' }).tap();
  await expect(card.getByRole('rowheader', { name: '教务处' })).toBeVisible();

  // 1 October is a public holiday in China, so the page must show its general heading and no
  // figures.
  await front.getByLabel('日期').fill(`${day.slice(0, 4)}-10-01`);
  await expect(front.getByRole('heading', { name: '考勤统计' })).toBeVisible();
  await expect(front.getByText('暂无相关数据')).toBeVisible();
});
