import { expect, PEOPLE, test, type Phone } from './app.ts';

const said = (phone: Phone, text: string) => expect(phone.page.getByRole('status')).toHaveText(text);
const tap = (phone: Phone, name: string) => phone.front.getByRole('button', { name, exact: true }).tap();
/** Finds the field by its label, or by its placeholder where the page before has the same label. */
const fill = ({ front }: Phone, name: string, text: string) =>
  front
    .locator('input')
    .and(front.getByLabel(name, { exact: true }).or(front.getByPlaceholder(name, { exact: true })))
    .fill(text);

async function signInWithPassword(phone: Phone, password: string): Promise<void> {
  await fill(phone, '请输入密码', password);
  await phone.front.getByRole('checkbox').check();
  await tap(phone, '登录');
}

async function signOut(phone: Phone): Promise<void> {
  await phone.open('SettingPage');
  await tap(phone, '退出登录');
  await phone.page.getByRole('alertdialog').getByRole('button', { name: '退出' }).tap();
  await expect(phone.front.getByRole('button', { name: '获取验证码' })).toBeVisible();
}

test('signs in with a password, out again, and is asked for no more than the password then', async ({ phone }) => {
  await phone.start();
  await tap(phone, '账号密码登录');
  await fill(phone, '请输入账号', '138 0000 0002');
  await signInWithPassword(phone, 'wrong-1');
  await said(phone, '手机号码或密码错误');
  await expect(phone.page.getByRole('status')).toBeHidden();
  await phone.page.route('**/auth/token', (route) => route.abort(), { times: 1 });
  await signInWithPassword(phone, 'anquan123');
  await said(phone, '网络连接失败，请稍后再试');
  await tap(phone, '登录');
  await expect(phone.page.getByRole('tablist')).toBeVisible();

  await signOut(phone);
  await phone.start();
  await expect(phone.front.getByLabel('手机号')).toHaveValue(PEOPLE.teacher);
  await tap(phone, '账号密码登录');
  await signInWithPassword(phone, 'anquan123');
  await expect(phone.page.getByRole('tablist')).toBeVisible();
});

test('a new account sets its first password before it enters', async ({ phone }) => {
  await phone.start();
  await fill(phone, '手机号', PEOPLE.newcomer);
  await phone.front.getByRole('checkbox').check();
  await tap(phone, '获取验证码');
  await fill(phone, '验证码', await phone.code('newcomer'));
  await tap(phone, '下一步');

  await fill(phone, '请输入新密码', 'anquan:8');
  await fill(phone, '请确认新密码', 'anquan-8');
  await tap(phone, '确定');
  await said(phone, '密码格式不能包含特殊字符');
  await expect(phone.page.getByRole('status')).toBeHidden();
  await fill(phone, '请输入新密码', 'anquan_8');
  await tap(phone, '确定');
  await said(phone, '两次输入密码不一致！');
  await fill(phone, '请确认新密码', 'anquan_8');
  await tap(phone, '确定');
  await expect(phone.page.getByRole('tablist')).toBeVisible();

  await signOut(phone);
  await tap(phone, '账号密码登录');
  await signInWithPassword(phone, 'anquan_8');
  await expect(phone.page.getByRole('tablist')).toBeVisible();
});

test('recovers a forgotten password; a spent code leads back to the phone number', async ({ phone }) => {
  await phone.page.clock.install();
  await phone.start();
  await tap(phone, '账号密码登录');
  await tap(phone, '忘记密码 ？');
  await fill(phone, '请输入手机号', PEOPLE.guard);

  const toNewPassword = async () => {
    await tap(phone, '获取验证码');
    await fill(phone, '验证码', await phone.code('guard'));
    await tap(phone, '下一步');
    await fill(phone, '请输入新密码', 'baoan-2027');
    await fill(phone, '请确认新密码', 'baoan-2027');
  };

  await tap(phone, '获取验证码');
  await fill(phone, '验证码', '000000');
  await tap(phone, '下一步');
  await said(phone, '验证码错误');
  await expect(phone.front.getByLabel('验证码')).toHaveValue('');
  const resend = phone.front.getByRole('button', { name: '重新发送' });
  await resend.tap({ force: true });
  expect(await phone.requests('/v2/auth/code/apply')).toHaveLength(1);
  await phone.page.clock.runFor(60_000);
  await expect(resend).toHaveText('重新发送');
  await resend.tap();
  await expect(resend).toHaveText(/重新发送（\d+）/);
  expect(await phone.requests('/v2/auth/code/apply')).toHaveLength(2);
  await tap(phone, '返回');

  await toNewPassword();
  await phone.answerNext({ path: '/v2/profile/password/reset', body: { status: 1002, message: '验证码已过期' } });
  await tap(phone, '确定');
  await said(phone, '验证码已过期');
  await phone.page.clock.runFor(2000);
  await expect(phone.front.getByLabel('手机号')).toHaveValue(PEOPLE.guard);

  await toNewPassword();
  await tap(phone, '确定');
  await said(phone, '修改密码成功');
  await fill(phone, '请输入账号', PEOPLE.guard);
  await signInWithPassword(phone, 'baoan-2027');
  await expect(phone.page.getByRole('tablist')).toBeVisible();
});

test('changes the nickname, which is still there after a reload', async ({ phone }) => {
  await phone.signIn('teacher');
  await phone.page.getByRole('tab', { name: '我的' }).tap();
  await phone.page.getByRole('button', { name: '林晓燕' }).tap();
  await phone.front.getByRole('button', { name: '昵称' }).tap();
  await phone.answerNext({ path: '/v1/profile/update', body: { status: 1001, message: '昵称不合适' } });
  await fill(phone, '昵称', '小林老师');
  await tap(phone, '完成');
  await said(phone, '昵称不合适');
  await tap(phone, '完成');
  await expect(phone.front.getByRole('button', { name: '昵称' })).toContainText('小林老师');
  await phone.start();
  await phone.page.getByRole('tab', { name: '我的' }).tap();
  await expect(phone.page.getByRole('button', { name: '小林老师' })).toBeVisible();
});

test('changes the password for whoever knows the old one', async ({ phone }) => {
  await phone.signIn('teacher');
  await phone.open('SettingPage');
  await phone.front.getByRole('button', { name: '密码设置' }).tap();
  await fill(phone, '旧密码', 'anquan124');
  await fill(phone, '新密码', '12345678');
  await tap(phone, '确定');
  await said(phone, '密码格式不正确');
  await expect(phone.page.getByRole('status')).toBeHidden();
  await fill(phone, '新密码', 'xiaolin-8');
  await fill(phone, '确认密码', 'xiaolin-8');
  await tap(phone, '确定');
  await said(phone, '旧密码不正确');
  await expect(phone.page.getByRole('status')).toBeHidden();
  await fill(phone, '旧密码', 'anquan123');
  await tap(phone, '确定');
  await said(phone, '修改密码成功');
  await expect(phone.front.getByRole('button', { name: '退出登录' })).toBeVisible();
});
