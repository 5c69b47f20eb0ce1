/*
 * Drives the app through sign-in, registration, password, profile and download journeys as one
 * user on one phone. The steps go through the page in front, and the outcome is read from toasts,
 * from fields and from the requests that the gateway recorded. Failures are arranged with
 * `answerNext` just before the tap that triggers them, and the same form is then sent again to
 * show that the user can recover. The journeys depend on their order: later steps reuse the
 * number, password or nickname that earlier ones left behind.
 */
import { PEOPLE, PICTURE, expect, test, type Phone } from './app.ts';
import { SIGNED_ELSEWHERE, signOut } from './steps.ts';

/**
 * Finds a field by its label or its placeholder, because the forms use either. Both must match in
 * full: "新密码" would otherwise also find "请输入新密码". The text replaces what the field contains.
 */
const fill = ({ front }: Phone, name: string, text: string) =>
  front
    .locator('input')
    .and(front.getByLabel(name, { exact: true }).or(front.getByPlaceholder(name, { exact: true })))
    .fill(text);

/**
 * Expects the password form in front with the account already filled in. It can be repeated after
 * a failed attempt, since `check` leaves a ticked box ticked.
 */
async function signInWithPassword(phone: Phone, password: string): Promise<void> {
  await fill(phone, '请输入密码', password);
  await phone.front.getByRole('checkbox').check();
  // `tap` accepts a part of a name, so the anchors keep out longer names that contain "登录".
  await phone.tap(/^登录$/);
}

test('the phone number is already filled in after a sign-out', async ({ phone }) => {
  await phone.start();
  await phone.tap('账号密码登录');
  // iPhones put invisible marks around copied numbers.
  await fill(phone, '请输入账号', '\u202d+86 138 0000 0002\u202c');
  await signInWithPassword(phone, 'wrong-1');
  await phone.expectToast('手机号码或密码错误');
  // The old toast must be gone before the next attempt, so that the next check can't meet two
  // toasts.
  await expect(phone.page.getByRole('status')).toBeHidden();
  // An HTTP 401 from the sign-in service doesn't mean that another phone has signed in.
  await phone.answerNext({ path: '/v2/platform-app/auth/token', status: 401 });
  await signInWithPassword(phone, 'anquan123');
  await phone.expectToast('网络连接失败，请稍后再试');
  // The prepared 401 was used up by the previous attempt. This tap sends the same form without
  // filling it in again, so the fields must have survived the failure.
  await phone.tap(/^登录$/);
  await expect(phone.page.getByRole('tablist')).toBeVisible();

  await signOut(phone);
  await phone.start();
  // The number was typed as "+86 138 0000 0002" between invisible marks and must come back as
  // "13800000002". As `start` loads the app again, it can't come from the memory of the old page.
  await expect(phone.front.getByLabel('手机号')).toHaveValue(PEOPLE.teacher);
  await phone.tap('账号密码登录');
  await signInWithPassword(phone, 'anquan123');
  await expect(phone.page.getByRole('tablist')).toBeVisible();
});

test('a new user must set a password to complete the sign-in', async ({ phone }) => {
  await phone.start();
  await fill(phone, '手机号', PEOPLE.newcomer);
  await phone.front.getByRole('checkbox').check();
  await phone.tap('获取验证码');
  await fill(phone, '验证码', await phone.code('newcomer'));
  await phone.tap('下一步');

  // These values break two rules at once: the colon isn't allowed, and the two passwords differ.
  // The expected toast shows that the characters are checked first. "anquan_8" against "anquan-8"
  // then breaks only the second rule.
  await fill(phone, '请输入新密码', 'anquan:8');
  await fill(phone, '请确认新密码', 'anquan-8');
  await phone.tap('确定');
  await phone.expectToast('密码格式不能包含特殊字符');
  await expect(phone.page.getByRole('status')).toBeHidden();
  await fill(phone, '请输入新密码', 'anquan_8');
  await phone.tap('确定');
  await phone.expectToast('两次输入密码不一致！');
  await fill(phone, '请确认新密码', 'anquan_8');
  await phone.tap('确定');
  await expect(phone.page.getByRole('tablist')).toBeVisible();

  // The app isn't restarted here, and no account is typed, so the form must offer the newcomer's
  // number by itself.
  await signOut(phone);
  await phone.tap('账号密码登录');
  await signInWithPassword(phone, 'anquan_8');
  await expect(phone.page.getByRole('tablist')).toBeVisible();
});

test('a forgotten password can be reset, even if the first code expires and a new one is needed', async ({ phone }) => {
  // The clock has to be installed before the app loads, so that its countdowns use the clock that
  // the test moves forward.
  await phone.page.clock.install();
  await phone.start();
  await phone.tap('账号密码登录');
  await phone.tap('忘记密码 ？');
  await fill(phone, '请输入手机号', PEOPLE.guard);

  // Starts on the page that asks for the number and stops just before the new password is sent, so
  // that each caller can choose the reply.
  const fillNewPassword = async () => {
    await phone.tap('获取验证码');
    // `phone.code` returns at once if the gateway already holds a code for this number, so it
    // can't serve as the wait for the next page.
    await expect(phone.front.getByLabel('验证码')).toBeVisible();
    await fill(phone, '验证码', await phone.code('guard'));
    await phone.tap('下一步');
    await fill(phone, '请输入新密码', 'baoan-2027');
    await fill(phone, '请确认新密码', 'baoan-2027');
  };

  await phone.tap('获取验证码');
  await fill(phone, '验证码', '000000');
  await phone.tap('下一步');
  await phone.expectToast('验证码错误');
  await expect(phone.front.getByLabel('验证码')).toHaveValue('');
  const resend = phone.front.getByRole('button', { name: '重新发送' });
  // `force` skips Playwright's check that the button is enabled. The tap happens during the
  // countdown, and the request count must stay at 1.
  await resend.tap({ force: true });
  expect(await phone.requests('/v2/auth/code/apply')).toHaveLength(1);
  await phone.page.clock.runFor(60_000);
  // The locator matches a part of the name and so finds the button in both states. `toHaveText`
  // compares the whole text, which has no seconds once the minute is over.
  await expect(resend).toHaveText('重新发送');
  await resend.tap();
  await expect(resend).toHaveText(/重新发送（\d+）/);
  expect(await phone.requests('/v2/auth/code/apply')).toHaveLength(2);
  await phone.tap('返回');

  await fillNewPassword();
  await phone.answerNext({ path: '/v2/profile/password/reset', body: { status: 1002, message: '验证码已过期' } });
  await phone.tap('确定');
  await phone.expectToast('验证码已过期');
  // Moves the page's clock on by two seconds, after which the app must be back at the first step
  // with the number kept. The second `fillNewPassword` starts from there.
  await phone.page.clock.runFor(2000);
  await expect(phone.front.getByLabel('手机号')).toHaveValue(PEOPLE.guard);

  await fillNewPassword();
  await phone.tap('确定');
  await phone.expectToast('修改密码成功');
  await fill(phone, '请输入账号', PEOPLE.guard);
  await signInWithPassword(phone, 'baoan-2027');
  await expect(phone.page.getByRole('tablist')).toBeVisible();
});

test('a new nickname and a new avatar are still there after a reload', async ({ phone }) => {
  const { page } = phone;
  await phone.signIn('teacher');
  await phone.tab('我的');
  await phone.tap('林晓燕');
  await phone.tap('昵称');
  await phone.answerNext({ path: '/v1/profile/update', body: { status: 1001, message: '昵称不合适' } });
  await fill(phone, '昵称', '小林老师');
  await phone.tap('完成');
  await phone.expectToast('昵称不合适');
  // Looks at the profile page below the form, where a refused nickname must not appear.
  await expect(page.locator('app-personal-info-page')).not.toContainText('小林老师');
  await phone.tap('完成');
  await expect(phone.front.getByRole('button', { name: '昵称' })).toContainText('小林老师');

  const choosePicture = async () => {
    await phone.device('pick', [{ name: '我.png', type: 'image/png', base64: PICTURE }]);
    await phone.tap('头像');
    await phone.answer('从相册中选择');
  };
  const stored = /\/storage\/public\/png\/.+\.png$/;
  // The upload is cut off in the browser, so no avatar may reach the profile service.
  await page.route('**/storage/public/**', (route) => route.abort());
  await choosePicture();
  await phone.expectToast('上传失败');
  await page.unroute('**/storage/public/**');
  await phone.answerNext({ path: '/v1/profile/update', delay: 1000 });
  await choosePicture();
  // Two requests came from the nickname and the third from this avatar; the failed upload added
  // none. The delayed reply leaves time to see "上传中" while the profile is being saved.
  await expect.poll(async () => (await phone.requests('/v1/profile/update')).length).toBe(3);
  await expect(page.getByText('上传中')).toBeVisible();
  await expect(phone.front.locator('img')).toHaveAttribute('src', stored);

  await phone.start();
  await phone.tab('我的');
  const me = page.getByRole('button', { name: '小林老师' });
  await expect(me.locator('img')).toHaveAttribute('src', stored);
  expect((await phone.requests('/v1/profile/update')).map(({ body }) => body)).toEqual([
    { nickName: '小林老师' },
    { nickName: '小林老师' },
    { avatar: await me.locator('img').getAttribute('src') },
  ]);

  await me.tap();
  // The reset takes away the gateway's state under an app that is still signed in, so the next
  // upload ends in the toast about another sign-in.
  phone.gateway.reset();
  await choosePicture();
  await phone.expectToast(SIGNED_ELSEWHERE);
  await expect(page.getByRole('alertdialog')).toHaveCount(0);
});

test('the password can be changed only with the old one', async ({ phone }) => {
  await phone.signIn('teacher');
  await phone.open('SettingPage');
  await phone.tap('密码设置');
  // The old password is wrong, the new one has only digits and the confirmation is empty. The
  // toast about the format must come first.
  await fill(phone, '旧密码', 'anquan124');
  await fill(phone, '新密码', '12345678');
  await phone.tap('确定');
  await phone.expectToast('密码格式不正确');
  await expect(phone.page.getByRole('status')).toBeHidden();
  await fill(phone, '新密码', 'xiaolin-8');
  await fill(phone, '确认密码', 'xiaolin-8');
  await phone.tap('确定');
  await phone.expectToast('旧密码不正确');
  await expect(phone.page.getByRole('status')).toBeHidden();
  await fill(phone, '旧密码', 'anquan123');
  await phone.tap('确定');
  await phone.expectToast('修改密码成功');
  await expect(phone.front.getByRole('button', { name: '退出登录' })).toBeVisible();
});

test('a downloaded file is listed, opens and can be deleted', async ({ phone }) => {
  const { page, gateway } = phone;
  await phone.signIn('teacher');
  // The function runs in the browser and can't see the test's variables, so the address is passed
  // as an argument.
  await page.evaluate(async (url) => {
    await (await service('download')).downloadFile(url);
  }, `${gateway.url}/storage/document/消防自查表.xlsx`);
  await phone.tab('我的');
  await phone.tap('我的下载');
  await expect(phone.front).toContainText('共1个文件');
  // Waiting starts together with the tap; started after it, it could miss the download.
  const [opened] = await Promise.all([page.waitForEvent('download'), phone.tap('打开')]);
  // The stored name has an underscore and 14 digits before the extension.
  expect(opened.suggestedFilename()).toMatch(/^消防自查表_\d{14}\.xlsx$/);

  await expect(page.getByRole('status')).toBeHidden();
  await phone.tap('删除');
  await phone.answer('确认');
  await phone.expectToast('删除成功');
  await expect(phone.front).toContainText('共0个文件');
});

test('a user can register, and change the phone number later', async ({ phone }) => {
  const first = '13911110001';
  const second = '13911110002';
  // Reads the code once, without polling, so call it only after the code has been sent. `sendCode`
  // makes sure of this by waiting for the countdown.
  const codeOf = async (number: string) =>
    (await (await fetch(`${phone.gateway.url}/_test/codes`)).json())[number] as string;
  const sendCode = async (number: string) => {
    await fill(phone, '手机号码', number);
    await phone.tap('发送验证码');
    await expect(phone.front.getByRole('button', { name: '后重新发送' })).toBeVisible();
    await fill(phone, '验证码', await codeOf(number));
  };
  await phone.start();
  await phone.open('RegisterPage');
  await fill(phone, '手机号码', PEOPLE.teacher);
  await phone.tap('发送验证码');
  await phone.expectToast('该号码已经注册');
  await sendCode(first);
  // During the countdown, a tap must not send another code, which would replace the first one.
  await phone.front.getByRole('button', { name: '后重新发送' }).tap({ force: true });
  await phone.tap('下一步');
  await fill(phone, '输入登录密码', 'anquan_8');
  await fill(phone, '确认密码', 'anquan_8');
  await phone.tap('确认');
  await expect(phone.page.getByRole('tablist')).toBeVisible();

  await phone.open('AccountPhonePage');
  await expect(phone.front).toContainText(first);
  await phone.tap('更换手机号');
  await sendCode(second);
  await fill(phone, '验证码', '000000');
  await phone.tap('确定');
  await phone.expectToast('验证码错误');
  // A wrong code must be caught before the app asks for the number to be changed. The code sent
  // earlier still works afterwards.
  expect(await phone.requests('/profile-app/v1/profile/changeMobile')).toEqual([]);
  await fill(phone, '验证码', await codeOf(second));
  await phone.tap('确定');
  await expect(phone.front).toContainText('手机换绑成功');
  await phone.tap('完成');
  await phone.open('SettingPage');
  await expect(phone.front).toContainText(second);
});
