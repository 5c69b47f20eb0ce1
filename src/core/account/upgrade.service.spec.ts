import { checkVersion } from './upgrade.service';

it.each([
  ['1.10.0', '1.9.3', true],
  ['1.2.1', '1.2', true],
  ['1.2', '1.2.1', false],
  ['1.2.0', '1.2', false],
  ['1.02', '1.2', false],
  ['2.x', '1.9', true],
  ['1.x', '1.2', false],
  [2, '1.9.9', true],
])('release %s is newer than %s: %s', (release, installed, newer) =>
  expect(checkVersion(release, installed)).toBe(newer),
);
