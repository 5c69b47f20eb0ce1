/*
 * Takes the ways of sending something that are described in the `submissions` folder and runs them
 * with the reply lost or the request dropped. A lost reply means that the service has handled the
 * request, so sending again must not create a second record. A dropped request never arrived, so
 * sending again must really send it. The number of requests that reached the service tells the two
 * apart. The last two tests cover a danger that changed between two attempts to dispatch it.
 */
import { readdirSync } from 'node:fs';
import type { Route } from '@playwright/test';
import { expect, test, type Phone } from './app.ts';
import type { Submission, Submissions } from './submission.ts';
import { BULLYING } from './submissions/bullying.ts';
import { DANGERS } from './submissions/record.ts';
import { VISITS } from './submissions/visit.ts';
import { openTodo, recordVoice } from './steps.ts';

/* Requests without a reply, whether or not the service has handled them. */

const files = readdirSync(new URL('submissions', import.meta.url));
/**
 * A new file in the folder is tested without being listed here. In return, all its exports must be
 * maps from a name to a submission, because the next step flattens them blindly.
 */
const features = await Promise.all(files.map((file) => import(`./submissions/${file}`)));
const submissions = features
  .flatMap((feature) => Object.values<Submissions>(feature))
  .flatMap(Object.entries<Submissions[string]>);

/**
 * Elements without a `value` property contribute their text. An empty field stays in the list as
 * an empty text, so a cleared field is noticed too.
 */
const formValues = ({ front }: Phone) =>
  front
    .locator('input, textarea, .row .value, [aria-pressed="true"]')
    .evaluateAll((all) => all.map((one) => (one as HTMLInputElement).value ?? one.textContent));

/** Returns a function that tells whether the page in front has changed since. */
async function watchFrontPage(phone: Phone): Promise<() => Promise<boolean>> {
  // Leaves out the page's parameters, because those of a patrol are large.
  const frontName = () => phone.page.evaluate(async () => (await service('http')).nav.front().name as string);
  // The name is read right away, so call this before the action that may change the page. A new
  // page with the same name counts as unchanged.
  const name = await frontName();
  return async () => (await frontName()) !== name;
}

async function leave(phone: Phone): Promise<void> {
  const isLeft = await watchFrontPage(phone);
  await phone.device('back');
  const confirm = phone.page.locator('ion-alert').getByRole('button', { name: /^(不保存|不保留|否|确定)$/ });
  // Some forms close at once and others ask first. Waiting for either result avoids tapping a
  // question that never comes.
  await expect.poll(async () => (await isLeft()) || (await confirm.isVisible())).toBe(true);
  if (!(await isLeft())) await confirm.tap();
  await expect.poll(isLeft).toBe(true);
}

for (const [name, submission] of submissions) {
  const { person, begin, send, path, message, asksBeforeResending, sentOnce, recoversFromLostReply, expectResult } =
    submission;
  // Where the form can't be sent twice there is one ending to test, otherwise two.
  for (const end of sentOnce ? ['the result is shown'] : ['the form is sent again', 'the user leaves the form']) {
    test(`${name} exactly once: the reply is lost, and ${end}`, async ({ phone }) => {
      const { page } = phone;
      const toast = page.getByRole('status');
      await phone.signIn(person);
      await begin(phone);
      let sent: unknown;
      // Reads the form during the request, because a picker may still cover it after `begin`.
      const readForm = async (route: Route) => {
        sent = await formValues(phone);
        await route.continue();
      };
      // Only the first request passes through here, so sending again can't overwrite the values
      // read at the first attempt.
      await page.route((url) => url.pathname.endsWith(path), readForm, { times: 1 });
      await phone.answerNext({ path, lose: true });
      await send(phone);
      await expect(toast.last()).toContainText(recoversFromLostReply ? message : /失败|没有/);

      // A user who sees a failure must find the form as it was when it was sent.
      if (!sentOnce) expect(await formValues(phone), 'the form after the lost reply').toEqual(sent);
      if (end === 'the form is sent again') {
        await send(phone);
        await expect(toast.or(page.getByRole('alertdialog')).filter({ hasText: message })).toBeVisible();
        if (asksBeforeResending) {
          await phone.answer('取消');
          await leave(phone);
        }
      } else if (!sentOnce) await leave(phone);
      await expectResult(phone);
      // Even after the second tap there is one request: the app must find out that the first
      // arrived instead of posting again.
      expect(await phone.requests(path), 'requests').toHaveLength(1);
    });
  }
}

const enterCompanions = (count: string) => (phone: Phone) =>
  phone.front.getByPlaceholder('如有随访人请填写人数').fill(count);
// Both forms of a pair share their text and differ only in the recording or the number of
// companions. Comparing texts alone would mistake the second form for the first.
for (const [submission, first, second] of [
  [DANGERS['a danger is reported'], recordVoice, recordVoice],
  [BULLYING['bullying is reported'], recordVoice, recordVoice],
  [VISITS['a visit is booked'], enterCompanions(''), enterCompanions('3')],
] as const) {
  const { person, begin, send, path, message } = submission!;
  test(`${path}: a form that never arrived is sent again, even if an earlier form had the same text`, async ({
    phone,
  }) => {
    const success = phone.page.getByRole('status').filter({ hasText: message });
    await phone.signIn(person);
    await begin(phone);
    await first(phone);
    const isLeft = await watchFrontPage(phone);
    await send(phone);
    await expect.poll(isLeft).toBe(true);

    await begin(phone);
    await second(phone);
    await phone.answerNext({ path, drop: true });
    await send(phone);
    await phone.expectToast('网络连接失败，请重试');
    await send(phone);
    await expect(success).toBeVisible();
    // The first form, the dropped attempt and its repetition make three. Two would mean that the
    // app took the earlier record for this one.
    expect(await phone.requests(path)).toHaveLength(3);
  });
}

/**
 * Leaves the form open after the failure, and returns the submission so that the test can send it
 * again.
 */
async function failToDispatch(phone: Phone, how: { lose: true } | { drop: true }): Promise<Submission> {
  const submission = DANGERS['a danger is dispatched']!;
  await phone.signIn(submission.person);
  await submission.begin(phone);
  await phone.answerNext({ path: submission.path, ...how });
  await submission.send(phone);
  await phone.expectToast('网络连接失败，请重试');
  return submission;
}

test('dispatching a danger again shows that the handler sent it back meanwhile', async ({ phone, phoneOf }) => {
  // The reply is lost but the danger is dispatched, which is why the handler finds it in the to-do
  // list.
  const { send, path } = await failToDispatch(phone, { lose: true });

  const handler = await phoneOf('repairer');
  await handler.open('DangerTodoPage');
  await openTodo(handler, '待处理', '燃气软管老化开裂');
  await handler.front.getByText('退回', { exact: true }).tap();
  await handler.front.getByLabel('处理补充说明').fill('要由燃气公司更换');
  await send(handler);
  await handler.expectToast('提交成功');

  // This tap must reveal the handler's answer instead of dispatching over it, so the count stays
  // at one. The next tap is a fresh dispatch and succeeds.
  await send(phone);
  await phone.expectToast('该上报已有新的进展，请查看');
  await expect(phone.front.getByText('要由燃气公司更换')).toBeVisible();
  expect(await phone.requests(path)).toHaveLength(1);
  await send(phone);
  await phone.expectToast('提交成功');
});

test('dispatching a danger again shows that it was deleted meanwhile', async ({ phone }) => {
  const { send } = await failToDispatch(phone, { drop: true });
  const read = '/v1/danger/danger-1/read';
  // Three replies are prepared so that repeated reads also find the record gone.
  for (let times = 0; times < 3; times++) await phone.answerNext({ path: read, body: { status: 0, data: null } });
  await send(phone);
  await phone.expectToast('不存在该记录或已被删除');
});
