import { readFileSync, readdirSync } from 'node:fs';
import { SourceMap, type SourceMapping } from 'node:module';
import { PAGES } from '../src/app/pages';
import { expect, test } from './app.ts';
import { prepare, type Params, type Visit } from './visit.ts';

/* Opens every page of the app, however its servers answer. A new page is covered by being registered. */

const WAYS: Record<string, Omit<Visit, 'name' | 'params'>> = {
  'with all answers': { answers: 'normal', usable: true },
  'without records': { answers: 'empty' },
  'when refused': { answers: 'refused' },
  'without a connection': { answers: 'lost' },
  'left early': { answers: 'normal', left: true },
  'left before a refusal': { answers: 'refused', left: true },
  'with gaps in its records': { answers: 'sparse' },
};

/** With what each page opens: every feature keeps its own file. */
const files = readdirSync(new URL('samples', import.meta.url));
const features = await Promise.all(files.map((file) => import(`./samples/${file}`)));
const samples: Record<string, Params> = Object.assign({}, ...features.flatMap((feature) => Object.values(feature)));

/** What went wrong, and where in the sources. */
function cause(error: string): string {
  const [message = '', ...frames] = error.replace(/^ERROR /, '').split('\n');
  for (const frame of frames) {
    const [, file, line, column] = /([^/]+\.js):(\d+):(\d+)/.exec(frame) ?? [];
    if (!file) continue;
    const map = new SourceMap(JSON.parse(readFileSync(`dist/check/${file}.map`, 'utf8')));
    const { originalSource, originalLine } = map.findEntry(Number(line) - 1, Number(column) - 1) as SourceMapping;
    if (originalSource?.startsWith('src/')) return `${message} (${originalSource}:${originalLine + 1})`;
  }
  return message;
}

declare const visit: (visit: Visit) => Promise<string[]>;

const names = Object.keys(PAGES);
/** Parts of one size, as many as three workers can share. */
const PARTS = 3 * Math.ceil(names.length / 100);
const size = Math.ceil(names.length / PARTS);
for (let start = 0; start < names.length; start += size) {
  const part = names.slice(start, start + size);
  test(`${part[0]} to ${part.at(-1)}`, async ({ phone, errors }) => {
    test.setTimeout(120_000);
    const { page } = phone;
    await phone.signIn('principal');
    await page.addScriptTag({ path: 'node_modules/axe-core/axe.min.js' });
    await page.evaluate(prepare);
    const found: { where: string; what: string }[] = [];
    for (const [way, how] of Object.entries(WAYS)) {
      for (const name of part) {
        const problems = await page.evaluate((one) => visit(one), { name, params: samples[name] ?? {}, ...how });
        problems.push(...errors.splice(0).map(cause));
        found.push(...problems.map((what) => ({ where: `${name} ${way}`, what })));
      }
    }
    // one line for each cause, however many pages it shows on
    const causes = Map.groupBy(found, ({ what }) => what);
    const lines = [...causes].map(([what, at]) => `${[...new Set(at.map(({ where }) => where))].join(', ')}: ${what}`);
    expect(lines).toEqual([]);
  });
}
