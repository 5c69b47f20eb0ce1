/*
 * Runs the attendance pages as a teacher, a principal and a guard, and compares the numbers they
 * show with the lists behind them. Two of the tests fix the clock on the last morning of December
 * 2026 before signing in, so that day and month filters have known values. The helpers open a
 * status or the monthly report and return what was shown or requested, and the tests check later
 * steps against those results. Failures are arranged just before the action that triggers the
 * request, since the prepared answer has to be waiting by then.
 */
import { expect, test, type Phone } from './app.ts';

const RECORDS = '/v1/appapi/attendancerecord';

/**
 * Reads the number before tapping, because the tap leads to the details, where the button may no
 * longer be found. parseInt keeps the leading digits and ignores the rest, so "3 迟到" gives 3,
 * while a label that doesn't begin with a number gives NaN and fails the caller's comparison.
 */
async function openStatus(phone: Phone, status: string): Promise<number> {
  const count = phone.front.getByRole('button', { name: status });
  const number = parseInt(await count.innerText(), 10);
  await count.tap();
  await expect(phone.front.getByRole('heading', { name: `${status}详情` })).toBeVisible();
  return number;
}

/**
 * Works only if the caller has fixed the clock in December 2026, because it waits for that month
 * to appear.
 */
async function showMonth({ front }: Phone): Promise<void> {
  await front.getByText('月报').tap();
  await expect(front.getByText('2026-12', { exact: true })).toBeVisible();
}

/**
 * Turns the query of the last request for a list by state into an object, so that a test can name
 * just the parameters it cares about. If a key is repeated, the last value wins.
 */
const lastFilter = async (phone: Phone) =>
  Object.fromEntries(await phone.lastQuery(`${RECORDS}/findAttendanceRecordByState`));

test('on the last morning of a month, a teacher sees who was late today and this month', async ({ phone }) => {
  // This moment is 23:30 on 30 December in UTC. A date taken from UTC would therefore be
  // 2026-12-30 and fail the checks below. A fixed time stops only the date, so the timers of the
  // page still run.
  await phone.page.clock.setFixedTime(new Date('2026-12-31T07:30:00+08:00'));
  await phone.signIn('teacher');
  await phone.open('AttendancePunchStudentPage');
  const { front } = phone;
  await expect(front.getByRole('tab', { name: '一年级1班', selected: true })).toBeVisible();

  const today = await openStatus(phone, '迟到');
  await expect(front.getByText(`迟到人员：${today}人次`)).toBeVisible();
  // Each late arrival has one such entry, so the list must be as long as the number on the button.
  await expect(front.getByText('打卡')).toHaveCount(today);
  expect(await lastFilter(phone)).toMatchObject({
    dayTimeParameter: '2026-12-31',
    orgId: 'primary-class-1',
    bindType: '0',
    state: '2',
  });
  await phone.device('back');

  await showMonth(phone);
  const inMonth = await openStatus(phone, '迟到');
  // The comparison is strict, so the month needs at least one late arrival on a day before the
  // 31st. Otherwise the test couldn't tell a monthly list from a daily one.
  expect(inMonth).toBeGreaterThan(today);
  await expect(front.getByText(`${inMonth}人次`, { exact: true })).toBeVisible();
  await expect(front.getByText('打卡')).toHaveCount(inMonth);
  expect(await lastFilter(phone)).toMatchObject({ monthTimeParameter: '2026-12' });
  // Picks the 31st among the days of the month. The pattern accepts a single digit, so the day
  // must have fewer than ten late arrivals.
  await phone.tap(/^31 \d 人次/);
  await expect(front.getByText('2026/12/31迟到人员')).toBeVisible();
  await expect(front.getByText('打卡')).toHaveCount(today);

  await front.getByRole('button', { name: '打卡' }).first().tap();
  await phone.expectPage('AttendancePunchPersonalPage', {
    userData: { signTime: '2026-12-31', className: '一年级1班', orgId: 'primary-class-1', bindType: '0' },
  });
});

test('the principal can follow and unfollow departments, and sees in local time when their staff are on leave', async ({
  phone,
}) => {
  await phone.page.clock.setFixedTime(new Date('2026-12-31T07:30:00+08:00'));
  await phone.signIn('principal');
  await phone.open('AttendancePunchStaffPage');
  const { front } = phone;
  // Limits the search to the group with this name, because every department listed has a button
  // with the same label.
  const change = async (name: string, button: string) => {
    await front.locator('.group', { hasText: name }).getByRole('button', { name: button }).tap();
    await phone.answer('确定');
  };
  await expect(front.getByText('您还没有关注部门')).toBeVisible();
  await phone.tap('我关注的');
  await front.getByRole('tab', { name: '未关注' }).tap();
  // Only the next request to follow fails. The second attempt below is answered normally, which
  // shows that the user can simply try again.
  await phone.answerNext({ path: '/v1/appapi/attendancefollow', body: { code: 1001 } });
  await change('安全办公室', '关注');
  await phone.expectToast('添加关注失败，请重试');
  await change('安全办公室', '关注');
  await phone.expectToast('添加关注成功');
  await change('教务处', '关注');
  await expect(front.locator('.group', { hasText: '教务处' })).toBeHidden();
  await front.getByRole('tab', { name: '已关注' }).tap();
  await change('安全办公室', '取消关注');
  await phone.expectToast('已取消关注');
  await phone.device('back');

  // One department was followed and unfollowed, the other only followed, so a single tab remains.
  await expect(front.getByRole('tab')).toHaveText(['教务处']);
  await showMonth(phone);
  expect(await openStatus(phone, '请假')).toBe(1);
  // The hours must appear in the local time of the school, not in UTC, where 07:00 would read
  // 23:00 of the day before.
  await expect(front.getByRole('button', { name: '何小雨' })).toContainText('07:00 - 18:00');
  await expect(front.getByText('打卡')).toBeHidden();
});

test('no figures are shown after a failure or without the right to read them', async ({ phone, phoneOf }) => {
  await phone.signIn('teacher');
  await phone.open('AttendancePunchStudentPage');
  const { front } = phone;
  // A locator is evaluated anew at each use, so this one serves both before and after the failure.
  const figures = front.getByText('人次');
  await expect(figures.first()).toBeVisible();
  await phone.answerNext({ path: `${RECORDS}/getAttendanceRecord`, body: { code: 1001, message: 'E_DB' } });
  await front.getByText('月报').tap();
  await expect(front.getByRole('alert')).toHaveText('抱歉：获取数据失败');
  // The daily figures shown before the failure must disappear, or they could be taken for those of
  // the month.
  await expect(figures).toHaveCount(0);
  await phone.tap('重新加载');
  await expect(figures.first()).toBeVisible();

  await phone.answerNext({ path: '/v1/appapi/attendancefollow/getClassOrOrganization', body: { code: 1004 } });
  await phone.device('back');
  await phone.open('AttendancePunchStudentPage');
  await expect(front.getByRole('alert')).toHaveText('抱歉：您无权限访问');
  await expect(phone.page.getByRole('tablist').getByRole('tab', { name: '待办' })).toBeVisible();

  // The guard uses a separate phone, so the teacher's session isn't touched.
  const guard = await phoneOf('guard');
  await guard.open('AttendancePunchStaffPage');
  await expect(guard.front.getByText('您没有对应操作权限')).toBeVisible();
  await expect(guard.front.getByText('人次')).toHaveCount(0);
});
