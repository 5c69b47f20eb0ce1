/*
 * Checks the workflow of reports by sending requests as named users and looking at the replies.
 * The danger tests go through `service`, which adds the step times to each request. One follows a
 * report from creation through a refused acceptance to completion, one tries requests that must be
 * refused and change nothing, and one takes all steps in a single request. The dispute test covers
 * the read flag and its effect on withdrawing. Steps depend on the state left by the previous one,
 * so requests are awaited in order.
 */
import { describe, expect, it } from 'vitest';
import { testClient } from './test-client.ts';
import type { Json } from './router.ts';

const DAY = '2027-03-04T10:00:00.000Z';

function service() {
  const { world, send } = testClient('/business/trouble-app/public');
  // The app sends the time of each step.
  const times = { dispatchTime: DAY, processTime: DAY, acceptanceTime: DAY };
  return {
    world,
    // `body` is spread last, so a test can replace any of the default times.
    send: (user: string, path: string, body?: Json) => send(user, `/v1/danger/${path}`, { ...times, ...body }),
  };
}

/**
 * Has no description, which `create` would refuse with 400, so each test adds its own.
 */
const REPORT = { state: 'CREATED', areaIds: ['primary-area-29'], contactPhone: '' };
/**
 * `handler` holds two ids joined by a comma, so either member may process the report. `assistors:
 * null` names nobody and passes the check that all persons belong to the school.
 */
const DISPATCH = {
  level: 'NORMAL',
  type: 'OTHER',
  solveEndTime: DAY,
  handler: 'primary-repairer,primary-guard',
  assistors: null,
  acceptor: 'primary-dispatcher',
};

describe('a danger report', () => {
  it('goes back to its handlers if it is not accepted, and keeps a full history', async () => {
    const { world, send } = service();
    const todos = async (user: string) => (await send(user, 'search/allTodo')).data.totalNum;
    expect(await todos('supervisor')).toBe((await send('supervisor', 'search/todo', { page: 0 })).data.total);
    // Counts from before the report serve as baselines, so the checks below don't depend on the
    // reports that exist already.
    const dispatcher = await todos('dispatcher');
    const repairer = await todos('repairer');
    await send('teacher', 'create', { ...REPORT, description: '路灯不亮' });
    expect(await todos('dispatcher')).toBe(dispatcher + 1);
    // "create" doesn't return the new id, so the test takes the newest report.
    const { id } = (await send('teacher', 'search', { sort: 'createTime DESC', size: 1 })).data.rows[0];

    // The states run CREATED, ASSIGNED, RESOLVED and, because of UNPASSED, back to ASSIGNED.
    const steps: [string, string, Json][] = [
      ['dispatcher', 'dispatch', DISPATCH],
      ['repairer', 'process', { processState: 'PROCESSED', processDescription: '换了灯泡' }],
      ['dispatcher', 'accept', { verifyState: 'UNPASSED', suggestion: '还是不亮' }],
    ];
    for (const [user, step, body] of steps)
      expect(await send(user, `${id}/${step}`, body)).toMatchObject({ status: 0 });
    expect((await send('teacher', `${id}/read`)).data).toMatchObject({ state: 'ASSIGNED', suggestion: '还是不亮' });
    expect(await todos('repairer')).toBe(repairer + 1);

    // The refusal leaves `handler` as it was, so the guard, its second id, can take over from the
    // repairer.
    await send('guard', `${id}/process`, { processState: 'PROCESSED' });
    await send('dispatcher', `${id}/accept`, { verifyState: 'PASSED' });
    const { data: history } = await send('teacher', `${id}/history`);
    // The refused acceptance is recorded as RESOLVED, although the report itself went back to
    // ASSIGNED. The entry after it has no `verifyState`, because processing again clears the
    // fields of the later steps.
    expect(history.map(({ state, verifyState }: Json) => [state, verifyState])).toEqual([
      ['CREATED', undefined],
      ['ASSIGNED', undefined],
      ['RESOLVED', undefined],
      ['RESOLVED', 'UNPASSED'],
      ['RESOLVED', undefined],
      ['COMPLETED', 'PASSED'],
    ]);
    // The creator is notified when the report is closed, not at the steps between.
    expect(world.notifications.filter(({ recordId, to }) => recordId === id && to === 'primary-teacher')).toHaveLength(
      1,
    );
  });

  // A step checks the state before the rights, so a row that expects 1104 from a step needs a
  // report in a state which that step accepts; otherwise the reply would be 409. The outcome
  // `toString` exists on every plain object, so it shows that inherited names don't count as
  // outcomes.
  it.each<[string, string, string, Json, number]>([
    ['a dispatch without the permission', 'teacher', 'danger-1/dispatch', DISPATCH, 1104],
    [
      'a dispatch to a member of another school',
      'dispatcher',
      'danger-1/dispatch',
      { ...DISPATCH, handler: 'middle-guard' },
      400,
    ],
    ['a second dispatch', 'dispatcher', 'danger-2/dispatch', DISPATCH, 409],
    ['handling by a member who is not the handler', 'guard', 'danger-2/process', { processState: 'PROCESSED' }, 1104],
    ['handling with an unknown outcome', 'repairer', 'danger-2/process', { processState: 'toString' }, 400],
    ['acceptance by the handler', 'repairer', 'danger-4/accept', { verifyState: 'PASSED' }, 1104],
    ["withdrawing another member's report", 'teacher', 'danger-10/cancel', {}, 1104],
    ['taking all remaining steps without the permission', 'repairer', 'danger-2/deal', DISPATCH, 1104],
    ['reading a report of another school', 'dispatcher', 'danger-12/read', {}, 1104],
  ])('refuses %s', async (_, user, path, body, status) => {
    const { send } = service();
    // Comparing the whole list before and after shows that a refusal stores nothing.
    const before = await send('dispatcher', 'search', { page: 0, size: 100 });
    expect(await send(user, path, body)).toMatchObject({ status });
    expect(await send('dispatcher', 'search', { page: 0, size: 100 })).toEqual(before);
  });

  it('created with all steps in one request is completed only if its handling is finished', async () => {
    const { send } = service();
    const report = { ...REPORT, ...DISPATCH, description: '围栏松动', verifyState: 'PASSED' };
    await send('dispatcher', 'quick/create', { ...report, processState: 'PROCESSED' });
    // Handling stops at PROCESSING. Acceptance starts from RESOLVED only, so it is skipped and the
    // `verifyState` in the request has no effect.
    await send('dispatcher', 'quick/create', { ...report, processState: 'PROCESSING' });
    const { rows } = (
      await send('teacher', 'search', { page: 0, filters: [{ name: 'description', value: '围栏松动' }] })
    ).data;
    expect(rows.map(({ state }: Json) => state)).toEqual(['COMPLETED', 'PROCESSING']);
  });
});

it('only dispatchers can withdraw a dispute that a dispatcher has read', async () => {
  const { send } = testClient('/business/dispute-app/public');
  const read = async (user: string) => (await send(user, '/v1/dispute/dispute-7/read')).data.readState;
  // The reads run in this order. Those of the teacher and the police leave the flag false, the
  // dispatcher's sets it, and the teacher then sees true.
  expect([await read('teacher'), await read('police'), await read('dispatcher'), await read('teacher')]).toEqual([
    ...[false, false, true, true],
  ]);
  // Once the flag is set, withdrawing takes the right to dispatch, even for the creator.
  expect(await send('teacher', '/v1/dispute/dispute-7/cancel')).toMatchObject({ status: 1104 });
  expect(await send('dispatcher', '/v1/dispute/dispute-7/cancel')).toMatchObject({ status: 0 });
});
