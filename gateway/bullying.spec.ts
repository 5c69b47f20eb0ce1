/*
 * Checks that the report handlers refuse requests which break the rules on permission, school,
 * state and input. A table covers the single requests, and a separate test covers a rule that
 * depends on an earlier request. The tests rely on the sample reports, whose ids and states they
 * take as given.
 */
import { expect, it } from 'vitest';
import { testClient } from './test-client.ts';
import type { Json } from './router.ts';

const REPORTS = '/v1/app/bullyReport';
const ORDER = { processState: 'ASSIGN', description: '先联系家长', defuseEndTime: 1_800_000_000 };
const DEFUSED = { processState: 'DEFUSE', description: '' };

// Each row holds a title, the user, the report, the path, the step to send, and the expected code
// and message. Without a message, the default accepts whatever text comes back.
it.each<[string, string, string, string, Json, number, message?: string]>([
  [
    'a dispatch without the permission',
    'teacher',
    'bullying-1',
    '/dispatch',
    { ...ORDER, defuseId: 'primary-police' },
    1004,
  ],
  [
    'a dispatch to a member of another school',
    'dispatcher',
    'bullying-1',
    '/dispatch',
    { ...ORDER, defuseId: 'middle-police' },
    400,
    '只能选择本校人员',
  ],
  ['a second dispatch', 'dispatcher', 'bullying-2', '/dispatch', { ...ORDER, defuseId: 'primary-police' }, 409],
  ['a result from a member who is not responsible', 'police', 'bullying-2', '/dealwith', DEFUSED, 1004],
  ['an unknown result', 'principal', 'bullying-2', '/dealwith', { processState: 'toString' }, 400, '请选择处理状态'],
  ["a change of another member's report", 'dispatcher', 'bullying-1', '', null, 1004],
  ['withdrawing a dispatched report', 'dispatcher', 'bullying-2', '/reback', {}, 409],
  ['withdrawing a report of another school', 'dispatcher', 'bullying-6', '/reback', {}, 1004],
])('refuses %s', async (_, user, id, path, proccess, code, message = expect.any(String)) => {
  const { send } = testClient('/business/campus-api');
  expect(await send(user, REPORTS + path, { id, description: '推搡', proccess }, 'PUT')).toMatchObject({
    code,
    message,
  });
});

it('reporters cannot withdraw a report that a dispatcher has seen', async () => {
  const { send } = testClient('/business/campus-api');
  // An empty step is enough, because the handler checks the permission before it looks at the
  // step.
  const revoke = () => send('parent', `${REPORTS}/reback`, { id: 'bullying-1', proccess: {} }, 'PUT');
  // This request sets `checkView` but leaves the state as it was. That is why the refusal below
  // has the code for missing permission and not 409.
  await send('dispatcher', `${REPORTS}/updateCheck/bullying-1`, {}, 'GET');
  expect(await revoke()).toMatchObject({ code: 1004 });
});
