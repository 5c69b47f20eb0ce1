/*
 * Sends each form described in the `roads` folder while its answer gets lost, then either sends it
 * again or leaves it. In both cases the service must end up with a single request, and `truth`
 * checks what became of it. The tests are made from the folder's contents when the file is loaded.
 */
import { readdirSync } from 'node:fs';
import type { Route } from '@playwright/test';
import { expect, test, type Phone } from './app.ts';
import type { Roads } from './road.ts';

/* Behind thick walls: what was sent arrives, and its answer doesn't. */

const files = readdirSync(new URL('roads', import.meta.url));
const features = await Promise.all(files.map((file) => import(`./roads/${file}`)));
const roads = features.flatMap((feature) => Object.values<Roads>(feature)).flatMap(Object.entries<Roads[string]>);

/** All that can be lost of a form. */
const typed = ({ front }: Phone) =>
  front
    .locator('input, textarea, .row .value, [aria-pressed="true"]')
    .evaluateAll((all) => all.map((one) => (one as HTMLInputElement).value ?? one.textContent));

/** Leaves the form, whatever it asks. */
async function leave(phone: Phone): Promise<void> {
  const { page } = phone;
  // The name of the page in front is remembered before going back, because only a change of it
  // proves that the form is gone.
  const form = await phone.device<{ name: string }>('front');
  await phone.device('back');
  const goes = page.locator('ion-alert').getByRole('button', { name: /^(不保存|不保留|否|确定)$/ });
  const left = async () => (await phone.device<{ name: string }>('front')).name !== form.name;
  await expect.poll(async () => (await left()) || (await goes.isVisible())).toBe(true);
  if (!(await left())) await goes.tap();
  await expect.poll(left).toBe(true);
}

for (const [name, { person, begin, send, path, said, asks, once, looks, truth }] of roads) {
  // `once` leaves one ending, since there is no form to send again or to leave.
  for (const end of once ? ['the list knows'] : ['the form is sent again', 'the form is left']) {
    test(`${name}, the answer gets lost, and ${end}`, async ({ phone }) => {
      const { page } = phone;
      const told = page.getByRole('status');
      await phone.signIn(person);
      await begin(phone);
      let sent: unknown;
      const isSent = (url: URL) => url.pathname.endsWith(path);
      // Read while it leaves: only then is it sure that the form is whole, and in front.
      const leaves = async (route: Route) => {
        sent = await typed(phone);
        await route.continue();
      };
      // Limited to one request, so `sent` keeps the values of the first attempt.
      await page.route(isSent, leaves, { times: 1 });
      await phone.answerNext({ path, lose: true });
      await send(phone);
      // With `looks`, the success message must appear despite the lost answer. Otherwise a failure
      // is reported and the form stays.
      await expect(told.last()).toContainText(looks ? said : /失败|没有/);

      if (!once) expect(await typed(phone), 'what was typed').toEqual(sent);
      if (end === 'the form is sent again') {
        await send(phone);
        await expect(told.or(page.getByRole('alertdialog')).filter({ hasText: said })).toBeVisible();
        if (asks) {
          await phone.answer('取消');
          await leave(phone);
        }
      } else if (!once) await leave(phone);
      await truth(phone);
      expect(await phone.requests(path), 'sent once').toHaveLength(1);
    });
  }
}
