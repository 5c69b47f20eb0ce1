import { readFileSync, readdirSync } from 'node:fs';
import { SourceMap, type SourceMapping } from 'node:module';
import { appTree } from '../gateway/apps.ts';
import { World } from '../gateway/school.ts';
import { PAGES } from '../src/app/pages';
import { PEOPLE, expect, test, type Person } from './app.ts';
import { createRealIds } from './real-ids.ts';
import { BAR_HEIGHT, defineCutOffParts, simulateSmallPhone } from './small-phone.ts';
import { defineProblemsOf, type Opening, type Params } from './sweep-browser.ts';

/*
 * The sweep opens every page with different replies of the services. The parameters of the pages are in `samples`.
 *
 * `PAGE=LeavePage npx playwright test e2e/sweep.e2e.ts` opens only pages with "LeavePage" in their names.
 */

type Cases = Record<string, Omit<Opening, 'name' | 'params'>>;

const CASES: Cases = {
  'with normal replies': { replies: 'normal', checkAccessibility: true },
  // These must show the same as the first case, so they come before the cases whose replies can remove the user's
  // relations.
  'with numbers as texts': { replies: 'texts' },
  'with ids as numbers': { replies: 'numericIds' },
  'with references as numbers': { replies: 'numericReferences' },
  'without records': { replies: 'empty' },
  'when refused': { replies: 'refused' },
  'without a connection': { replies: 'lost' },
  'left early': { replies: 'normal', leaveEarly: true },
  'left before a refusal': { replies: 'refused', leaveEarly: true },
  'with gaps in its records': { replies: 'sparse' },
};
const CASES_ON_A_SMALL_PHONE: Cases = { 'on a small phone': { replies: 'normal', checkCutOff: true } };

interface Sample {
  person: Person;
  name: string;
  params: Params;
}

const files = readdirSync(new URL('samples', import.meta.url));
const features = await Promise.all(files.map((file) => import(`./samples/${file}`)));
/** If an export is named after a sample user, that user opens its pages. The principal opens all others. */
const allSamples = features.flatMap((feature) =>
  Object.entries<Record<string, Params>>(feature).flatMap(([key, pages]) => {
    const person = key in PEOPLE ? (key as Person) : 'principal';
    return Object.entries(pages).map(([name, params]): Sample => ({ person, name, params }));
  }),
);
for (const name of Object.keys(PAGES)) {
  if (!allSamples.some((one) => one.name === name)) allSamples.push({ person: 'principal', name, params: {} });
}
const samples = allSamples.filter(({ name }) => name.includes(process.env['PAGE'] ?? ''));

/** Returns the message of an error and its place in the sources. */
function cause(error: string): string {
  const [text = '', ...frames] = error.replace(/^ERROR /, '').split('\n');
  const message = text.replace(/(Input "\w+" is required).*/, "$1: add the page's parameters in e2e/samples");
  for (const frame of frames) {
    const [, file, line, column] = /([^/]+\.js):(\d+):(\d+)/.exec(frame) ?? [];
    if (!file) continue;
    const map = new SourceMap(JSON.parse(readFileSync(`dist/check/${file}.map`, 'utf8')));
    const { originalSource, originalLine } = map.findEntry(Number(line) - 1, Number(column) - 1) as SourceMapping;
    if (originalSource?.startsWith('src/')) return `${message} (${originalSource}:${originalLine + 1})`;
  }
  return message;
}

/** Returns one line for each problem, with the pages that have it. */
function summary(found: { place: string; problem: string }[]): string[] {
  return [...Map.groupBy(found, ({ problem }) => problem)].map(([problem, all]) => {
    const places = [...new Set(all.map(({ place }) => place))];
    const more = places.length > 4 ? ` and ${places.length - 3} more` : '';
    return `${places.slice(0, more ? 3 : 4).join(', ')}${more}: ${problem}`;
  });
}

test('each app in the launcher has an icon and opens an existing page', () => {
  const world = new World({ log: () => undefined, url: '', pagesUrl: '' });
  const groups = appTree(world, world.member('primary-principal')!).flatMap(({ children }) => children);
  const targets = groups.flatMap(({ apps }) => apps.map(({ frontUrl }) => frontUrl));
  // Web apps have paths instead of page names.
  expect(targets.filter((target) => !target.startsWith('/') && !(target in PAGES))).toEqual([]);
});

declare const problemsOf: (opening: Opening) => Promise<string[]>;

/** The number of pages per test: at most 40, and such that three workers share the pages evenly. */
const size = Math.ceil(samples.length / 3 / Math.ceil(samples.length / 120));
for (const [person, all] of Map.groupBy(samples, (sample) => sample.person)) {
  for (let start = 0; start < all.length; start += size) {
    const part = all.slice(start, start + size);
    test(`${person} opens ${part[0]?.name} to ${part.at(-1)?.name}`, async ({ phone, errors }) => {
      test.setTimeout(120_000);
      const { page } = phone;
      const found: { place: string; problem: string }[] = [];
      const sweep = async (cases: Cases) => {
        await page.addScriptTag({ content: `window.createRealIds = ${createRealIds}` });
        await page.evaluate(defineProblemsOf);
        for (const [when, options] of Object.entries(cases)) {
          for (const { name, params } of part) {
            const problems = await page.evaluate((one) => problemsOf(one), { name, params, ...options });
            problems.push(...errors.splice(0).map(cause));
            found.push(...problems.map((problem) => ({ place: `${name} ${when}`, problem })));
          }
        }
      };
      await phone.signIn(person);
      await page.addScriptTag({ path: 'node_modules/axe-core/axe.min.js' });
      await sweep(CASES);
      await simulateSmallPhone(page);
      await phone.start();
      await page.evaluate(defineCutOffParts, BAR_HEIGHT);
      await sweep(CASES_ON_A_SMALL_PHONE);
      expect(summary(found)).toEqual([]);
    });
  }
}
