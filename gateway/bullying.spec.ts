import { expect, it } from 'vitest';
import { asking } from './asking.ts';
import type { Json } from './router.ts';

const REPORTS = '/v1/app/bullyReport';
const ORDER = { processState: 'ASSIGN', description: '先联系家长', defuseEndTime: 1_800_000_000 };
const DEFUSED = { processState: 'DEFUSE', description: '' };

it.each<[string, string, string, string, Json, number]>([
  [
    'a dispatch without the right',
    'teacher',
    'bullying-1',
    '/dispatch',
    { ...ORDER, defuseId: 'primary-police' },
    1004,
  ],
  [
    'a dispatch to another school',
    'dispatcher',
    'bullying-1',
    '/dispatch',
    { ...ORDER, defuseId: 'middle-police' },
    400,
  ],
  ['a second dispatch', 'dispatcher', 'bullying-2', '/dispatch', { ...ORDER, defuseId: 'primary-police' }, 409],
  ['a result from somebody else', 'police', 'bullying-2', '/dealwith', DEFUSED, 1004],
  ['a result that nobody knows', 'principal', 'bullying-2', '/dealwith', { processState: 'toString' }, 400],
  ["a correction of somebody else's report", 'dispatcher', 'bullying-1', '', null, 1004],
  ['a revoke of what was dispatched', 'dispatcher', 'bullying-2', '/reback', {}, 409],
  ['a look at another school', 'dispatcher', 'bullying-6', '/reback', {}, 1004],
])('refuses %s', async (_, who, id, path, proccess, code) => {
  const { ask } = asking('/business/campus-api');
  expect(await ask(who, REPORTS + path, { id, description: '推搡', proccess }, 'PUT')).toMatchObject({ code });
});

it('lets a reporter take a report back until a dispatcher has seen it', async () => {
  const { ask } = asking('/business/campus-api');
  const revoke = () => ask('parent', `${REPORTS}/reback`, { id: 'bullying-1', proccess: {} }, 'PUT');
  await ask('dispatcher', `${REPORTS}/updateCheck/bullying-1`, {}, 'GET');
  expect(await revoke()).toMatchObject({ code: 1004 });
});
