/*
 * Drives the app's sign-in by phone number and code, from the slides of a first start to a reload
 * with a stored session. Tests reach the page through the `phone` fixture, which also scripts the
 * next reply to a path: dropped, delayed or with a given body. A scripted reply must be set before
 * the tap that sends the request. Several tests then read `localStorage` or start the app again,
 * because the visible page alone doesn't show whether a session was kept.
 */
import { expect, test } from './app.ts';

test('a user who has signed in with a code is still signed in after a reload', async ({ phone }) => {
  await phone.signIn('teacher');
  await expect(phone.page.getByRole('tab')).toContainText(['待办', '应用', '校警联动', '我的']);
  await phone.start();
  await expect(phone.page.getByRole('tablist')).toBeVisible();
});

test('a wrong code can be corrected; a right code can be sent again after a failed request', async ({ phone }) => {
  await phone.start();
  const { page } = phone;
  await page.getByLabel('手机号').fill('13800000002');
  await phone.tap('获取验证码');
  await phone.expectToast('请先阅读并同意协议');
  // The toast must be gone before the next steps, so that a later check can't match this old
  // message.
  await expect(page.getByRole('status')).toBeHidden();
  await page.getByRole('checkbox').check();
  await phone.tap('获取验证码');
  await page.getByLabel('验证码').fill('000000');
  await phone.tap('下一步');
  await phone.expectToast('验证码错误');
  await expect(page.getByLabel('验证码')).toHaveValue('');
  await expect(page.getByLabel('验证码')).toBeFocused();
  await expect(page.getByRole('status')).toBeHidden();
  await page.getByLabel('验证码').fill(await phone.code('teacher'));
  // Drops the profile request, which follows the code. The second tap succeeds without filling in
  // the code again.
  await phone.answerNext({ path: '/v1/profile/read', drop: true });
  await phone.tap('下一步');
  await phone.expectToast('网络连接失败，请重试');
  await phone.tap('下一步');
  await expect(page.getByRole('tablist')).toBeVisible();
});

test('opening the agreement sends no code and keeps the entered number', async ({ phone }) => {
  const { page } = phone;
  await phone.start();
  const number = page.getByLabel('手机号');
  await number.fill('13800000002');
  await page.getByRole('checkbox').check();
  await phone.tap('《用户协议》');
  await expect(page.frameLocator('iframe').getByRole('heading')).toHaveText('用户协议');
  await phone.device('back');
  await phone.expectPage('LoginVcodePage', {});
  await expect(number).toHaveValue('13800000002');
  expect(await phone.requests('/v2/auth/code/apply')).toHaveLength(0);
  await number.tap();
  await number.press('Enter');
  await phone.expectPage('AuthVcodePage', { phone: '13800000002' });
  await phone.device('back');
  await expect(number).toHaveValue('13800000002');
});

test('leaving the page during a sign-in cancels the sign-in', async ({ phone }) => {
  const { page } = phone;
  await phone.enterCode('teacher');
  await phone.answerNext({ path: '/v1/profile/read', delay: 2000 });
  // Starts listening before the tap, so the response can't be missed.
  const answered = page.waitForResponse(/profile\/read/);
  await phone.tap('下一步');
  await expect(page.getByText('登录中')).toBeVisible();
  await phone.device('back');
  await phone.device('back');
  await phone.answer('确定');
  await expect(page.getByLabel('手机号')).toBeVisible();
  // The token is checked only after the delayed reply has arrived, since a cancelled sign-in could
  // still store it then.
  await answered;
  await expect.poll(() => page.evaluate(() => localStorage.getItem('token'))).toBeNull();
  await phone.start();
  await expect(page.getByLabel('手机号')).toBeVisible();
});

for (const [profile, reply] of [
  ['an unreadable profile', { path: '/v1/profile/read', body: '' }],
  ['a profile without a user', { path: '/v1/profile/read', body: { status: 0, data: null } }],
  ['no reply about the relations', { path: '/v1/relation/find', drop: true }],
] as const) {
  test(`a sign-in with ${profile} fails`, async ({ phone }) => {
    const { page } = phone;
    await phone.enterCode('teacher');
    await phone.answerNext(reply);
    await phone.tap('下一步');
    await phone.expectToast(/^网络连接失败/);
    const stored = await page.evaluate(() => [localStorage.getItem('token'), localStorage.getItem('user')]);
    // `getItem` gives null for a missing key, so no token is stored, while `user` holds the text
    // "null".
    expect(stored).toEqual([null, 'null']);
  });
}

test('a failing push registration is tried five times, but stops after a sign-out', async ({ phone }) => {
  const { page } = phone;
  // The fake clock must be in place before the app starts, so that `runFor` controls the app's
  // timers.
  await page.clock.install();
  await phone.start();
  await page.evaluate(async () => {
    const account = await service('account');
    // `tries` counts up from 0, so `++tries < 0` is false on each call: every registration is
    // counted and reported as failed.
    account.push = { tries: 0, registerPush: async () => ++account.push.tries < 0 };
    account.profile.setToken('T');
    account.setPush();
  });
  const tries = () => page.evaluate(async () => (await service('account')).push.tries);
  await page.clock.runFor(20_000);
  expect(await tries()).toBe(5);
  // A new call begins another series: its first try raises the count from 5 to 6, and clearing the
  // profile prevents the rest.
  await page.evaluate(async () => (await service('account')).setPush());
  await page.evaluate(async () => (await service('account')).profile.clear());
  await page.clock.runFor(20_000);
  expect(await tries()).toBe(6);
});

test.describe('on a new phone', () => {
  test.use({ startedBefore: false });
  test('the slides lead to the sign-in page and are shown only once', async ({ phone }) => {
    await phone.start();
    // The anchors keep longer labels that merely contain these characters from matching.
    await phone.tap(/^同意$/);
    await phone.tap('进入应用');
    await expect(phone.page.getByLabel('手机号')).toBeVisible();
    await phone.start();
    await expect(phone.page.getByLabel('手机号')).toBeVisible();
  });
});
