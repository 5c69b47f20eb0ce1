/*
 * Registers the routes for SMS codes, sign-in by password, code or WeChat, password changes,
 * profile data and permission checks. The handlers read and change the shared `world`, and report
 * a failure by throwing `refuse` with a status and a text. A code is stored under its phone number
 * by the apply route, and the check, sign-in and reset routes then compare against it. A WeChat
 * sign-in works only after the bind route has linked the id to an account.
 */
import { randomInt } from 'node:crypto';
import { keys } from './cipher.ts';
import { checkFields, refuse, requireFields, type Feature, type Json } from './router.ts';
import { ROLES } from './sample.ts';
import type { Account } from './school.ts';

/** Sign-in, passwords, and the user's profile and permissions. */
export const account: Feature = ({ open, profile, platform, platformOpen }, world) => {
  const client = { clientId: 'platform-app' };
  const byPhone = { channel: 'MOBILE' };
  const authorized = { ...client, ...byPhone, secret: keys.clientSecret };
  const checkCode = (phone: string, code: string) => {
    // Without the test for an empty code, a request without one would match a number that never
    // applied, as both values would be undefined. The code stays stored, so a check can be
    // followed by a sign-in or a reset with the same one.
    if (!code || world.codes.get(phone) !== code) throw refuse(1002, '验证码错误');
  };
  const setPassword = (user: Account, password: string) => {
    if (!password) throw refuse(400, '请输入密码');
    Object.assign(user, { password, active: true });
  };

  open.post(
    '/v2/auth/code/apply',
    ({ body }) => {
      checkFields(body, authorized);
      if (!/^1[3-9]\d{9}$/.test(body.username)) throw refuse(1002, '手机号码不正确');
      // The upper bound is exclusive, so codes run from 100000 to 999999 and have six digits
      // without padding.
      const code = String(randomInt(100_000, 1_000_000));
      // A new code replaces the earlier one for that number.
      world.codes.set(body.username, code);
      world.log(`验证码 ${body.username}: ${code}`);
    },
    'passKey',
  );
  open.post(
    '/v2/auth/code/check',
    ({ body }) => {
      checkFields(body, client);
      checkCode(body.username, body.code);
    },
    'passKey',
  );

  /** Signs a user in with a password or an SMS code. With a code, creates the account if it is missing. */
  const signIn = (body: Json) => {
    checkFields(body, authorized);
    const { grantType, username, code } = body;
    const user = world.account(username);
    if (grantType === 'CODE') {
      checkCode(username, code);
      // Deleted only after the check has passed: a code signs in once, but a mistyped attempt
      // doesn't use it up.
      world.codes.delete(username);
      return world.signIn(user ?? world.register(username));
    }
    // For this grant type, `code` carries the password. An account without a password is refused
    // before the comparison, so a request that leaves `code` out can't match it.
    if (grantType !== 'PASSWORD' || !user?.password || user.password !== code) throw refuse(1003, '账号或密码错误');
    return world.signIn(user);
  };
  profile.post('/v2/platform-app/auth/token', ({ body }) => signIn(body), 'authKey');
  open.post('/v2/auth/token', ({ body }) => signIn(body), 'passKey');

  // returns whether a phone number has no password yet, despite the path
  platformOpen.post(
    '/profile-app/public/open/v1/auth/code/check',
    ({ body }) => {
      checkFields(body, byPhone);
      // True for an unknown number as well as for an account without a password.
      return !world.account(body.username)?.password;
    },
    'passKey',
  );
  platform.post(
    '/v2/profile/register',
    ({ account, body }) => {
      // Only an account that has no password yet can register one here. Changing an existing one
      // goes through resetPwd, which asks for the old password.
      if (account.password) throw refuse(2001, '账号已经存在');
      setPassword(account, body.password);
    },
    'passKey',
  );
  platform.post('/v2/profile/activate', ({ account, body }) => setPassword(account, body.password), 'passKey');
  platform.post(
    '/v2/profile/resetPwd',
    ({ account, body }) => {
      if (account.password !== body.oldPassword) throw refuse(1003, '旧密码不正确');
      setPassword(account, body.newPassword);
    },
    'passKey',
  );
  open.post(
    '/v2/profile/password/reset',
    ({ body }) => {
      checkFields(body, client);
      checkCode(body.username, body.code);
      const user = world.account(body.username);
      if (!user) throw refuse(1003, '该手机号还没有注册');
      world.codes.delete(body.username);
      setPassword(user, body.password);
    },
    'passKey',
  );
  platform.post('/profile-app/v1/profile/changeMobile', ({ account, body }) => {
    checkFields(body, { oldName: account.profile['name'] });
    if (world.account(body.newName)) throw refuse(2001, '该手机号已被使用');
    // The number is stored in the account, in its profile and in each of its members, so all of
    // them change together. The alarm contacts, for example, show the number of the member.
    account.phone = account.profile['phone'] = body.newName;
    for (const member of account.members) member.phone = body.newName;
    return account.profile;
  });

  // Links WeChat ids to accounts. Binding an id again replaces its account.
  const wechat = new Map<string, Account>();
  open.post('/v1/wechat/:id/isBound', ({ params }) => wechat.has(params.id));
  open.post('/v1/wechat/bind', ({ body }) => {
    const user = world.account(body.userName);
    if (!user?.password || user.password !== body.password) throw refuse(1003, '账号或密码错误');
    wechat.set(body.openId, user);
    return world.signIn(user);
  });
  open.post('/v1/auth/token/:id', ({ params }) => {
    const user = wechat.get(params.id);
    if (!user) throw refuse(1003, '微信未绑定账号');
    return world.signIn(user);
  });

  platform.post('/v1/profile/read', ({ account }) => ({ profile: account.profile, activationState: account.active }));
  platform.post('/v1/profile/update', ({ account, body }) => {
    // Only these fields can be changed here, and others in the body are ignored. The test is for
    // presence, so an empty value clears a field while a missing one leaves it as it was.
    for (const name of ['avatar', 'nickName', 'realName', 'address', 'gender', 'birthday']) {
      if (name in body) account.profile[name] = body[name];
    }
    return account.profile;
  });

  platform.post('/v1/relation/findDomainUserPerms', ({ account }) =>
    Object.fromEntries(account.members.map(({ id, role }) => [id, { data: ROLES[role].permissions }])),
  );
  platform.post('/v1/domain/user/validatePermission', ({ account, body }) => {
    // The user id must belong to one of the caller's own members. Any other id gives false and not
    // a refusal. Of several codes joined by commas, one is enough.
    const member = account.members.find(({ id }) => id === body.userId);
    const codes = String(body.permission).split(',');
    return !!member && codes.some((code) => world.hasPermission(member, code));
  });
  platform.post('/v1/domainUser/identity', ({ account }) => (account.station ? 'Station' : 'Member'));
  platform.post('/v1/user/device/create', ({ body }) => {
    requireFields(body, 'deviceType', 'registrationId');
    return true;
  });
};
