import { readdirSync } from 'node:fs';
import type { Route } from '@playwright/test';
import { expect, test, type Phone } from './app.ts';
import type { Submission, Submissions } from './submission.ts';
import { BULLYING } from './submissions/bullying.ts';
import { DANGERS } from './submissions/record.ts';
import { VISITS } from './submissions/visit.ts';
import { speak, take } from './steps.ts';

/* Lost replies: the service has handled the request, but the app doesn't receive the reply. */

const files = readdirSync(new URL('submissions', import.meta.url));
const features = await Promise.all(files.map((file) => import(`./submissions/${file}`)));
const roads = features
  .flatMap((feature) => Object.values<Submissions>(feature))
  .flatMap(Object.entries<Submissions[string]>);

/** Returns the values of all fields on the front page. */
const typed = ({ front }: Phone) =>
  front
    .locator('input, textarea, .row .value, [aria-pressed="true"]')
    .evaluateAll((all) => all.map((one) => (one as HTMLInputElement).value ?? one.textContent));

/** Returns a function that checks whether the user has left the present front page. */
async function isLeft(phone: Phone): Promise<() => Promise<boolean>> {
  const front = async () => (await phone.device<{ name: string }>('front')).name;
  const form = await front();
  return async () => (await front()) !== form;
}

/** Leaves the form and confirms its question, if there is one. */
async function leave(phone: Phone): Promise<void> {
  const left = await isLeft(phone);
  await phone.device('back');
  const goes = phone.page.locator('ion-alert').getByRole('button', { name: /^(不保存|不保留|否|确定)$/ });
  await expect.poll(async () => (await left()) || (await goes.isVisible())).toBe(true);
  if (!(await left())) await goes.tap();
  await expect.poll(left).toBe(true);
}

for (const [name, { person, begin, send, path, said, asks, once, looks, truth }] of roads) {
  for (const end of once ? ['the result is shown'] : ['the form is sent again', 'the form is left']) {
    test(`${name}, the reply is lost, and ${end}`, async ({ phone }) => {
      const { page } = phone;
      const told = page.getByRole('status');
      await phone.signIn(person);
      await begin(phone);
      let sent: unknown;
      const isSent = (url: URL) => url.pathname.endsWith(path);
      // Reads the form during the request: earlier, it may not be complete or not be the front page.
      const leaves = async (route: Route) => {
        sent = await typed(phone);
        await route.continue();
      };
      await page.route(isSent, leaves, { times: 1 });
      await phone.answerNext({ path, lose: true });
      await send(phone);
      await expect(told.last()).toContainText(looks ? said : /失败|没有/);

      if (!once) expect(await typed(phone), 'the form after the lost reply').toEqual(sent);
      if (end === 'the form is sent again') {
        await send(phone);
        await expect(told.or(page.getByRole('alertdialog')).filter({ hasText: said })).toBeVisible();
        if (asks) {
          await phone.answer('取消');
          await leave(phone);
        }
      } else if (!once) await leave(phone);
      await truth(phone);
      expect(await phone.requests(path), 'requests').toHaveLength(1);
    });
  }
}

const company = (count: string) => (phone: Phone) => phone.front.getByPlaceholder('如有随访人请填写人数').fill(count);
for (const [road, first, second] of [
  [DANGERS['a danger is reported'], speak, speak],
  [BULLYING['bullying is reported'], speak, speak],
  [VISITS['a visit is booked'], company(''), company('3')],
] as const) {
  const { person, begin, send, path, said } = road!;
  test(`${path}: a report that did not arrive isn’t mistaken for an earlier one with the same text`, async ({
    phone,
  }) => {
    const told = phone.page.getByRole('status').filter({ hasText: said });
    await phone.signIn(person);
    await begin(phone);
    await first(phone);
    const left = await isLeft(phone);
    await send(phone);
    await expect.poll(left).toBe(true);

    await begin(phone);
    await second(phone);
    await phone.answerNext({ path, drop: true });
    await send(phone);
    await phone.said('网络连接失败，请重试');
    await send(phone);
    await expect(told).toBeVisible();
    expect(await phone.requests(path)).toHaveLength(3);
  });
}

/** Dispatches a danger, but the request or its reply is lost. */
async function dispatchInVain(phone: Phone, how: { lose: true } | { drop: true }): Promise<Submission> {
  const road = DANGERS['a danger is dispatched']!;
  await phone.signIn(road.person);
  await road.begin(phone);
  await phone.answerNext({ path: road.path, ...how });
  await road.send(phone);
  await phone.said('网络连接失败，请重试');
  return road;
}

test('a danger that was returned after a lost dispatch is shown before it can be dispatched again', async ({
  phone,
  phoneOf,
}) => {
  const { send, path } = await dispatchInVain(phone, { lose: true });

  const handler = await phoneOf('repairer');
  await handler.open('DangerTodoPage');
  await take(handler, '待处理', '燃气软管老化开裂');
  await handler.front.getByText('退回', { exact: true }).tap();
  await handler.front.getByLabel('处理补充说明').fill('要由燃气公司更换');
  await send(handler);
  await handler.said('提交成功');

  await send(phone);
  await phone.said('该上报已有新的进展，请查看');
  await expect(phone.front.getByText('要由燃气公司更换')).toBeVisible();
  expect(await phone.requests(path)).toHaveLength(1);
  await send(phone);
  await phone.said('提交成功');
});

test('dispatching a danger again after a failure says that it was deleted meanwhile', async ({ phone }) => {
  const { send } = await dispatchInVain(phone, { drop: true });
  const read = '/v1/danger/danger-1/read';
  for (let times = 0; times < 2; times++) await phone.answerNext({ path: read, body: { status: 0, data: null } });
  await send(phone);
  await phone.said('不存在该记录或已被删除');
});
