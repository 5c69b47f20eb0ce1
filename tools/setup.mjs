// Prepares `npm start` and `npm test`. In JavaScript, because older versions of Node can't run TypeScript.
import { execSync } from 'node:child_process';
import { copyFileSync, existsSync, readFileSync } from 'node:fs';

const [wanted, present] = ['package-lock.json', 'node_modules/.package-lock.json'].map((file) =>
  existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')).packages : {},
);
delete wanted['']; // the project itself
const installed = Object.entries(wanted).every(([path, { version, optional, devOptional }]) =>
  // npm leaves out optional packages for other systems
  path in present ? present[path].version === version : optional || devOptional,
);
if (!installed) {
  console.log('Installing packages …');
  execSync('npm ci --no-audit --no-fund --loglevel=error', { stdio: 'inherit' });
}

if (!existsSync('deployment.json')) copyFileSync('deployment.sample.json', 'deployment.json');

// On x64 Linux, the packages include Node. Other systems need Node 24.
if (!existsSync('node_modules/.bin/node') && parseInt(process.versions.node) < 24) {
  console.error('The project brings no Node for this system: please install Node 24.');
  process.exit(1);
}
