import { readdirSync } from 'node:fs';
import { PAGES } from '../src/app/pages';
import { expect, test } from './app.ts';

/* Opens every page of the app, however its servers answer. A new page is covered by being registered. */

const ANSWERS = ['normal', 'empty', 'refused', 'lost'] as const;
type Answers = (typeof ANSWERS)[number];
type Params = Record<string, unknown>;

/** With what each page opens: every feature keeps its own file. */
const files = readdirSync(new URL('samples', import.meta.url));
const features = await Promise.all(files.map((file) => import(`./samples/${file}`)));
const samples: Record<string, Params> = Object.assign({}, ...features.flatMap((feature) => Object.values(feature)));

/* These three are there inside the page. */
declare const visit: (name: string, params: Params, answers: Answers) => Promise<string[]>;
declare const browserDevice: { open(name: string, params: Params): Promise<boolean> };
// eslint-disable-next-line @typescript-eslint/no-explicit-any
declare const service: (name: string) => Promise<any>;

/** Runs in the browser before the app does: decides what the app's requests meet, and makes `visit`. */
function prepare(): void {
  const send = window.fetch;
  const unknown: string[] = [];
  let answers: Answers = 'normal';
  let running = 0;
  let lastChange = 0;

  /** What a server sends when there is no such record. */
  const emptied = (data: unknown) => {
    if (Array.isArray(data)) return [];
    if (typeof data !== 'object' || !data) return data;
    if ('rows' in data) return { rows: [], total: 0 };
    return 'records' in data ? { records: [], current: 1, pages: 0 } : null;
  };
  const answer = async (address: string, init?: RequestInit) => {
    if (answers === 'lost') throw new TypeError('Failed to fetch');
    if (answers === 'refused') return Response.json({ status: 1, code: 500, message: '暂时无法处理' });
    const response = await send(address, init);
    if (response.status === 404) unknown.push(new URL(address, location.href).pathname);
    if (answers === 'normal') return response;
    const reply = await response.json();
    return Response.json({ ...reply, data: emptied(reply.data), result: emptied(reply.result) });
  };
  window.fetch = async (address, init) => {
    running++;
    try {
      return await answer(String(address), init);
    } finally {
      running--;
      lastChange = performance.now();
    }
  };

  const until = async (ready: () => boolean) => {
    for (const start = performance.now(); !ready() && performance.now() - start < 3000;) {
      await new Promise((resolve) => setTimeout(resolve, 10));
    }
    return ready();
  };
  const SHOWS = 'img, svg, video, canvas, iframe, input, textarea';
  const shows = (part: HTMLElement) =>
    part.localName !== 'ion-header' &&
    part.checkVisibility() &&
    (part.innerText.trim() !== '' || part.matches(SHOWS) || part.querySelector(SHOWS) !== null);

  const visit = async (name: string, params: Params, how: Answers): Promise<string[]> => {
    const { nav, util } = await service('http');
    const problems: string[] = [];
    const said: string[] = [];
    util.presentToast = (text: string) => said.push(text);
    answers = how;
    if (!(await browserDevice.open(name, params))) problems.push('does not open');
    lastChange = performance.now();
    await until(() => !running && performance.now() - lastChange > 60);
    if (!(await until(() => !util.cover()))) problems.push('leaves a cover up');
    const page = [...document.querySelectorAll('ion-nav > .ion-page')].at(-1);
    const parts = [...(page?.children ?? []), ...document.querySelectorAll('ion-alert')] as HTMLElement[];
    if (!said.length && !parts.some(shows)) problems.push('shows nothing');
    if (unknown.length) problems.push(`asks for what no server has: ${unknown.splice(0)}`);
    util.dismissLoading();
    await nav.setRoot('WelcomePage');
    return problems;
  };
  Object.assign(window, { visit });
}

const names = Object.keys(PAGES);
const SHARD = 24;
for (let start = 0; start < names.length; start += SHARD) {
  const shard = names.slice(start, start + SHARD);
  test(`${shard[0]} to ${shard.at(-1)}`, async ({ phone, errors }) => {
    test.setTimeout(120_000);
    const { page } = phone;
    await page.addInitScript(prepare);
    await phone.signIn('principal');
    const signedIn = await page.evaluate(() => ({ ...localStorage }));
    const problems: string[] = [];
    for (const answers of ANSWERS) {
      for (const name of shard) {
        const found = await page.evaluate((args) => visit(...args), [name, samples[name] ?? {}, answers] as const);
        const logged = errors.splice(0).map((error) => error.split('\n').slice(0, 2).join(''));
        problems.push(...[...found, ...logged].map((problem) => `${name}, ${answers}: ${problem}`));
        // a refusal of the user's rights signs out, as it should
        if (await page.evaluate(() => localStorage.getItem('token'))) continue;
        await page.evaluate((state) => Object.assign(localStorage, state), signedIn);
        await phone.start();
      }
    }
    expect(problems).toEqual([]);
  });
}
