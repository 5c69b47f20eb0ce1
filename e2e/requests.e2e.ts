/*
 * Calls the app's request methods inside the browser and compares what they send, which callbacks
 * run and which toasts appear. The first three tests go through `send`, which sets the same user
 * before each call and turns the outcome into a list of texts. The last tests use real forms
 * instead, and check that what was filled in stays on screen when the session ends. Prepared
 * replies are used up one by one, so each is set up right before its call.
 */
import { PEOPLE, expect, test, type Phone } from './app.ts';
import { SIGNED_ELSEWHERE } from './steps.ts';
import type { Submission } from './submission.ts';
import { BULLYING } from './submissions/bullying.ts';
import { INSPECTIONS } from './submissions/bureau.ts';
import { DANGERS } from './submissions/record.ts';
import { ROLL_CALLS } from './submissions/roll-call.ts';

/** Stands for the callbacks, because functions can't be passed to the browser. */
const CALLBACKS = '(the callbacks)';
/**
 * Replies and recorded requests are looked up by this path alone, although the addresses sent have
 * prefixes such as `/business/campus-api`.
 */
const PATH = '/v1/try';
const LOST = '网络连接失败，请稍后再试';

/**
 * Calls a method of `HttpService` as a signed-in user. Returns a text for each `success`, `failed`, toast and sign-out.
 * `next` is the token of a user who signs in meanwhile.
 */
function send(phone: Phone, name: string, args: unknown[], withFailed = true, next?: string): Promise<string[]> {
  // The function runs in the page and can't see this file's constants, so even `CALLBACKS` is
  // handed over as an argument.
  return phone.page.evaluate(
    async ([name, args, CALLBACKS, withFailed, next]) => {
      const http = await service('http');
      const { profile, util } = http;
      // Set again for each call, because the call before may have signed the user out. The short
      // values show up in the expected addresses, as in `access_token=T&domain=D&userId=U`.
      profile.setToken('T');
      profile.setBusToken('B');
      profile.setCurrentRet({ domain: 'D', domainUserId: 'U' });
      // Otherwise a toast of an earlier call would be counted as one of this call.
      util.toast.set('');
      const steps: string[] = [];
      // With a message, both arguments are joined as they are: `failed(7, '不行')` gives "failed 7
      // 不行". Without one, the reply is written as JSON. An empty message still counts as one and
      // leaves a space at the end.
      const note = (step: string) => (reply: unknown, message?: string) =>
        void steps.push(`${step} ${message === undefined ? JSON.stringify(reply) : `${reply} ${message}`}`);
      // Only `finally` ends the wait, so a method that doesn't call it makes the test run out of
      // time, whatever the reply was.
      await new Promise<void>((done) => {
        const callbacks = { success: note('success'), failed: withFailed ? note('failed') : undefined, finally: done };
        http[name](...args.map((arg) => (arg === CALLBACKS ? callbacks : arg)));
        // Runs before the reply can be handled, so the reply meets another user's token than the
        // one set above.
        if (next) profile.setToken(next);
      });
      // Read after `finally`, so the toast and the sign-out come last in the list, after the
      // callbacks.
      if (util.toast()) steps.push(`toast ${util.toast()}`);
      if (!profile.token()) steps.push('signed out');
      return steps;
    },
    [name, args, CALLBACKS, withFailed, next] as const,
  );
}

test('each request carries its tokens, its school and its body', async ({ phone }) => {
  await phone.start();
  const ALL = 'access_token=T&domain=D&userId=U';
  const BODY = { 内容: '东门 积水' };
  // Each case holds the method, its arguments, the expected verb and address, the `token` header
  // and the body. An address that already has a query is continued with "&", and values are
  // encoded: `a&b` becomes `a%26b`.
  const cases: [string, unknown[], string, busToken?: string, body?: object][] = [
    ['post', [PATH, BODY, CALLBACKS], `POST /gateway/platform-app/public${PATH}?access_token=T`, undefined, BODY],
    ['post', [PATH, {}, CALLBACKS, false], `POST /gateway/platform-app/public${PATH}`],
    ['authz', [PATH, BODY, CALLBACKS], `POST /gateway/platform-app/public/open${PATH}`, undefined, BODY],
    ['domainPost', [`${PATH}?a=1`, {}, 'danger_url', CALLBACKS], `POST /business/trouble-app/public${PATH}?a=1&${ALL}`],
    ['broadcastPost', [`/broadcast-server${PATH}`, BODY, '', CALLBACKS], `POST /broadcast-server${PATH}?${ALL}`],
    ['broadcastGet', [`/broadcast-server${PATH}`, '', CALLBACKS], `GET /broadcast-server${PATH}?${ALL}`],
    ['velmarApiGet', [PATH, CALLBACKS, { q: 'a&b' }], `GET /business/campus-api${PATH}?${ALL}&q=a%26b`, 'B'],
    ['velmarApiPost', [PATH, BODY, CALLBACKS, 'PUT'], `PUT /business/campus-api${PATH}?${ALL}`, 'B', BODY],
    ['velmarApiDel', [PATH, CALLBACKS, { q: 1 }, 'tps_url'], `DELETE /business/tps-api${PATH}?${ALL}`, 'B'],
    ['velmarAuthz', [`/profile-api${PATH}`, BODY, CALLBACKS], `POST /business/profile-api${PATH}`, undefined, BODY],
    ['velmarApiWithoutNoti', [PATH, CALLBACKS, {}, 'tps_url'], `GET /business/tps-api${PATH}?${ALL}`, 'B'],
  ];
  for (const [name, args, address, busToken, body] of cases) {
    // Holds both `status` and `code`, because some methods judge a reply by the one and some by
    // the other.
    await phone.answerNext({ path: PATH, body: { status: 0, code: 0 } });
    await send(phone, name, args);
    // All cases share one path, so the requests of earlier cases are listed too, and the last one
    // belongs to this case.
    const request = (await phone.requests(PATH)).at(-1);
    // Soft checks let the remaining cases run after a mismatch, and the name tells which method it
    // was.
    expect.soft(`${request?.method} ${request?.url}`, name).toBe(address);
    // Where a case names no token, this checks that the header is absent.
    expect.soft(request?.headers['token'], name).toBe(busToken);
    if (body) expect.soft(request?.body, name).toEqual(body);
  }
});

test('each reply calls the right callbacks and shows the right toast', async ({ phone }) => {
  await phone.start();
  // One list of arguments for each method, so that the cases below differ only in the reply and in
  // whether there is a `failed`.
  const ARGS: Record<string, unknown[]> = {
    post: [PATH, {}, CALLBACKS],
    authz: [PATH, {}, CALLBACKS],
    domainPost: [PATH, {}, 'danger_url', CALLBACKS],
    broadcastPost: [`/broadcast-server${PATH}`, {}, '', CALLBACKS],
    broadcastGet: [`/broadcast-server${PATH}`, '', CALLBACKS],
    velmarApiGet: [PATH, CALLBACKS],
    velmarApiPost: [PATH, {}, CALLBACKS],
    velmarApiDel: [PATH, CALLBACKS],
    velmarAuthz: [`/profile-api${PATH}`, {}, CALLBACKS],
    velmarApiWithoutNoti: [PATH, CALLBACKS],
  };
  // An empty list of steps means that no callback but `finally` ran, no toast appeared and the
  // user is still signed in. The same reply can end differently: for `post`, status 7 goes to
  // `failed` if there is one, and to a toast if not. The end of a session shows its toast in both
  // cases.
  const cases: [string, 'with failed()' | 'without failed()', answer: object, steps: string[]][] = [
    ['post', 'with failed()', { body: { status: 0, data: 1 } }, ['success {"status":0,"data":1}']],
    ['post', 'with failed()', { body: { status: '0' } }, ['success {"status":"0"}']],
    ['post', 'with failed()', { body: { status: 7, message: '不行' } }, ['failed 7 不行']],
    ['post', 'without failed()', { body: { status: 7, message: '不行' } }, ['toast 不行']],
    ['post', 'without failed()', { body: { status: 7, message: '' } }, ['toast 抱歉：操作失败，请重试']],
    ['domainPost', 'with failed()', { body: { status: 1001 } }, ['failed 1001 抱歉：获取数据失败']],
    ['post', 'with failed()', { body: { status: 1104, message: 'x' } }, ['failed 1104 您没有对应操作权限']],
    [
      'post',
      'with failed()',
      { body: { status: 1004 } },
      [`failed 1004 ${SIGNED_ELSEWHERE}`, `toast ${SIGNED_ELSEWHERE}`, 'signed out'],
    ],
    ['post', 'without failed()', { body: { status: 1004 } }, [`toast ${SIGNED_ELSEWHERE}`, 'signed out']],
    ['post', 'with failed()', { body: { data: 1 } }, []],
    ['post', 'with failed()', { body: '' }, []],
    ['post', 'with failed()', { body: '<html>' }, [`failed 200 ${LOST}`]],
    ['post', 'with failed()', { status: 500 }, [`failed 500 ${LOST}`]],
    ['post', 'without failed()', { drop: true }, [`toast ${LOST}`]],
    ['domainPost', 'without failed()', { body: { status: 7, message: '不行' } }, []],
    ['domainPost', 'without failed()', { body: { status: 1004 } }, [`toast ${SIGNED_ELSEWHERE}`, 'signed out']],
    ['domainPost', 'with failed()', { drop: true }, [`failed 0 ${LOST}`]],
    ['broadcastPost', 'without failed()', { body: { code: 1, message: '忙' } }, []],
    ['broadcastPost', 'with failed()', { body: { code: 1, message: '忙' } }, ['failed 1 忙']],
    ['broadcastGet', 'with failed()', { body: { code: 1, message: '忙' } }, ['failed 1 忙']],
    ['broadcastGet', 'without failed()', { body: { code: 1, message: '忙' } }, ['toast 忙']],
    ['velmarApiGet', 'with failed()', { body: { code: 500 } }, ['success {"code":500}']],
    [
      'velmarApiGet',
      'with failed()',
      { body: { code: 200, result: [null, 1] } },
      ['success {"code":200,"result":[1]}'],
    ],
    ['velmarApiGet', 'with failed()', { body: '' }, ['success null']],
    [
      'velmarApiGet',
      'with failed()',
      { status: 401 },
      [`failed 401 ${SIGNED_ELSEWHERE}`, `toast ${SIGNED_ELSEWHERE}`, 'signed out'],
    ],
    ['velmarApiPost', 'with failed()', { status: 401 }, [`failed 401 ${LOST}`]],
    ['velmarApiDel', 'without failed()', { drop: true }, [`toast ${LOST}`]],
    ['velmarAuthz', 'without failed()', { drop: true }, [`toast ${LOST}`]],
    ['velmarApiWithoutNoti', 'without failed()', { drop: true }, []],
    ['authz', 'with failed()', { body: { status: 1004 } }, ['success {"status":1004}']],
    ['authz', 'with failed()', { body: '"text"' }, []],
    ['authz', 'with failed()', { drop: true }, ['failed -1 无法连接服务器']],
    ['authz', 'without failed()', { status: 400, body: { error: 'invalid_grant' } }, ['toast 密码不正确，请重新输入']],
    ['authz', 'with failed()', { status: 400, body: { error_description: '已停用' } }, ['failed -1 已停用']],
  ];
  for (const [name, failed, answer, steps] of cases) {
    await phone.answerNext({ path: PATH, ...answer });
    const seen = await send(phone, name, ARGS[name]!, failed === 'with failed()');
    // The label repeats the method and the reply, because many cases share a method.
    expect.soft(seen, `${name} ${failed}, answered ${JSON.stringify(answer)}`).toEqual(steps);
  }
});

test('a late refusal doesn’t sign out the next user', async ({ phone }) => {
  await phone.start();
  await phone.answerNext({ path: PATH, body: { status: 1004 } });
  // Nothing at all may happen here: a toast or a sign-out would hit the user who has just signed
  // in.
  expect(await send(phone, 'post', [PATH, {}, CALLBACKS], false, 'T2')).toEqual([]);
  await phone.answerNext({ path: PATH, status: 401 });
  // `failed` still runs, but with an empty message, hence the space at the end.
  expect(await send(phone, 'velmarApiGet', [PATH, CALLBACKS], true, 'T2')).toEqual(['failed 401 ']);
});

const table = INSPECTIONS['a returned table is handed in']!;
/**
 * The same table, handed in from its summary page: the person stays, while the way there, the
 * button and the path differ.
 */
const tableFromSummary: Submission = {
  ...table,
  async begin(phone) {
    await table.begin(phone);
    await phone.tap('查看汇总');
  },
  send: (phone) => phone.tap('确认提交'),
  path: '/v1/checkTask/inspection-3-table-1/ledger/detail',
};

for (const submission of [
  BULLYING['bullying is reported']!,
  DANGERS['a danger is reported']!,
  ROLL_CALLS['a roll-call is submitted']!,
  tableFromSummary,
]) {
  // Renamed, because `send` is already the function above.
  const { person, begin, send: submit, path } = submission;
  test(`${path}: after the session has ended, the form stays open until the user closes it`, async ({ phone }) => {
    await phone.signIn(person);
    await begin(phone);
    // Remembers which page is in front, to compare it after the refusals.
    const form = await phone.page.evaluate(async () => (await service('http')).nav.front().name as string);
    phone.gateway.reset();
    // The push makes the to-do counts reload.
    await phone.device('push', 'message', { dataType: 'APP', appBundleId: 'danger' });
    // Makes sure that a request in the background has gone out before the user submits, as it must
    // not close the form either.
    await expect.poll(() => phone.requests('/v1/application/getTodoApps')).toHaveLength(1);
    for (const attempt of [1, 2]) {
      await submit(phone);
      await phone.expectToast(SIGNED_ELSEWHERE);
      // The toast has to go first, or the next attempt could pass on the sight of the old one.
      await expect(phone.page.locator('.toast')).toBeHidden();
      // The count grows with each attempt, so the button has to keep working after a refusal.
      expect(await phone.requests(path)).toHaveLength(attempt);
    }
    await phone.expectPage(form, {});

    // Leaves the form as a user would, then sends a request without `failed`. With no form open,
    // the refusal now leads to the sign-in page.
    await phone.page.evaluate(async () => {
      const http = await service('http');
      await http.nav.popToRoot();
      http.post('/v1/profile/read', {}, { success() {} });
    });
    await phone.expectToast(SIGNED_ELSEWHERE);
    // The sign-in page already holds the phone number of the person who was signed in.
    await expect(phone.front.getByLabel('手机号')).toHaveValue(PEOPLE[person]);
  });
}
