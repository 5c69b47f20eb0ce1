// `npm test`: every check of the project, with a line for each, and the whole output only of one that failed.
import { spawn } from 'node:child_process';
import { accessSync, constants, existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';

const results: boolean[] = [];

async function check(name: string, command: string, env: Record<string, string> = {}): Promise<boolean> {
  const start = performance.now();
  const child = spawn(command, { shell: true, stdio: ['ignore', 'pipe', 'pipe'], env: { ...process.env, ...env } });
  let output = '';
  for (const stream of [child.stdout, child.stderr]) stream.on('data', (text) => (output += text));
  const passed = await new Promise<boolean>((resolve) => child.on('close', (code) => resolve(code === 0)));
  const seconds = ((performance.now() - start) / 1000).toFixed(1);
  console.log(`${passed ? 'passed' : 'FAILED'}  ${name}, ${seconds} s${passed ? '' : `\n${output}`}`);
  results.push(passed);
  return passed;
}

/** The browser of the journeys: the one that is named, one on the machine, or on Debian one that is installed now. */
async function findBrowser(): Promise<string | undefined> {
  const named = process.env['CHROME_BIN'];
  const names = ['chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];
  const folders = process.env['PATH']?.split(delimiter) ?? [];
  const find = () => folders.flatMap((folder) => names.map((name) => join(folder, name))).find(executable);
  if (!named && !find() && process.getuid?.() === 0 && existsSync('/usr/bin/apt-get')) {
    const install = 'apt-get install -qy --no-install-recommends chromium-headless-shell fonts-noto-cjk';
    await check('install a browser', `apt-get update -q && ${install}`, { DEBIAN_FRONTEND: 'noninteractive' });
  }
  return named || find();
}

function executable(path: string): boolean {
  try {
    accessSync(path, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}

const [browser, built] = await Promise.all([
  findBrowser(),
  check('build for the journeys', 'ng build --configuration check'),
  check('build for release', 'ng build'),
  check('format', 'prettier --check .'),
  check('lint', 'eslint --cache --max-warnings 0 .'),
  check('types', 'tsc -p gateway && tsc -p e2e'),
  check('unit tests of the app', 'ng test', { TZ: 'Asia/Shanghai' }),
  check('unit tests of the gateway', 'vitest run --dir gateway'),
]);
if (browser && built) {
  await check('journeys', 'playwright test --reporter=dot', { CHROME_BIN: browser });
} else {
  if (!browser) console.log('The journeys need a browser: install Chromium, or name one in CHROME_BIN.');
  results.push(false);
}

const passed = results.filter(Boolean).length;
console.log(`${passed} passed, ${results.length - passed} failed`);
process.exitCode = passed === results.length ? 0 : 1;
