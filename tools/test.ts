// `npm test`: runs all checks. Prints a line for each check, and the output of failed and flaky ones.
import { spawn } from 'node:child_process';
import { existsSync } from 'node:fs';
import { findBrowser } from './browser.ts';

const results: boolean[] = [];

async function check(name: string, command: string, env: Record<string, string> = {}): Promise<boolean> {
  const start = performance.now();
  const child = spawn(command, { shell: true, stdio: ['ignore', 'pipe', 'pipe'], env: { ...process.env, ...env } });
  let output = '';
  for (const stream of [child.stdout, child.stderr]) stream.on('data', (text) => (output += text));
  const passed = await new Promise<boolean>((resolve) => child.on('close', (code) => resolve(code === 0)));
  const seconds = ((performance.now() - start) / 1000).toFixed(1);
  const isClean = passed && !/^ +\d+ flaky$/m.test(output);
  console.log(`${passed ? 'passed' : 'FAILED'}  ${name}, ${seconds} s${isClean ? '' : `\n${output}`}`);
  results.push(passed);
  return passed;
}

/** Installs a missing browser on Debian, if run as root. Returns whether a browser was found. */
async function provideBrowser(): Promise<boolean> {
  if (!findBrowser() && process.getuid?.() === 0 && existsSync('/usr/bin/apt-get')) {
    const install = 'apt-get install -qy --no-install-recommends chromium-headless-shell fonts-noto-cjk';
    await check('install a browser', `apt-get update -q && ${install}`, { DEBIAN_FRONTEND: 'noninteractive' });
  }
  return findBrowser() !== undefined;
}

const [browser, built] = await Promise.all([
  provideBrowser(),
  check('build for the journeys', 'ng build --configuration check'),
  check('build for release', 'ng build'),
  check('format', 'prettier --check .'),
  check('lint', 'eslint --cache --max-warnings 0 .'),
  check('types', 'tsc -p gateway && tsc -p e2e'),
  check('unit tests of the app', 'ng test', { TZ: 'Asia/Shanghai' }),
  check('unit tests of the gateway and the tools', 'vitest run gateway tools'),
]);
if (browser && built) {
  // A simulated tap can come too early, so a failed journey runs again. If it then passes, it counts as flaky.
  await check('journeys', 'playwright test --retries=1 --reporter=dot');
} else {
  if (!browser) console.log('The journeys need a browser: install Chromium, or name one in CHROME_BIN.');
  results.push(false);
}

const passed = results.filter(Boolean).length;
console.log(`${passed} passed, ${results.length - passed} failed`);
process.exitCode = passed === results.length ? 0 : 1;
