// `npm start`: builds the app if its sources have changed, and serves it with the sample school.
import { spawnSync } from 'node:child_process';
import { readdirSync, statSync } from 'node:fs';
import { join } from 'node:path';

const changedAt = (path: string) => statSync(path, { throwIfNoEntry: false })?.mtimeMs ?? 0;
const sources = ['src', ...readdirSync('src', { recursive: true, encoding: 'utf8' }).map((path) => join('src', path))];
const settings = [
  'angular.json',
  'deployment.json',
  'package-lock.json',
  'tsconfig.json',
  'tsconfig.app.json',
  'tsconfig.worker.json',
];

if (changedAt('dist/app/index.html') < Math.max(...[...sources, ...settings].map(changedAt))) {
  console.log('Building the app …');
  const { status } = spawnSync('ng build', { shell: true, stdio: ['ignore', 'ignore', 'inherit'] });
  if (status !== 0) process.exit(1);
}
await import('../gateway/main.ts');
