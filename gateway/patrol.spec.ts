/*
 * Tests patrols from outside, through requests to a test client and the notifications in its
 * world. The tests of plans release a plan of their own and look at the tasks that come out of it.
 * The tests of tasks use sample tasks by fixed ids such as `patrol-1-2-1`, so they depend on the
 * order and content of the sample plans. Each test calls `service()` for its own client.
 */
import { describe, expect, it } from 'vitest';
import { testClient } from './test-client.ts';
import { midnight, monday } from './calendar.ts';
import type { Json } from './router.ts';

const today = midnight(Date.now());
/**
 * The open tasks, up to 100 of them, for comparing the list before and after a refused request.
 */
const OPEN = { filters: [{ name: 'state', value: 'NEW' }], size: 100 };

function service() {
  const { world, send } = testClient('/business/patrol-app/public');
  return { world, send: (user: string, path: string, body?: Json) => send(user, `/v1/${path}`, body) };
}

/**
 * By default two groups and two days, today and the day after tomorrow: four tasks, of which two
 * have begun. `more` replaces whole fields, not parts of them.
 */
const release = (more: Json) => ({
  type: 'DAY',
  name: '放学前巡查',
  patrolType: 'AREA',
  timeStr: '{}',
  startDate: today,
  endDate: midnight(today, 2),
  dateList: [today, midnight(today, 2)],
  patrolCount: 2,
  autoComplete: false,
  groups: [
    { name: '', memberIds: ['primary-guard', 'primary-guard2'], areas: [{ id: 'primary-area-29', name: '篮球场' }] },
    { name: '', memberIds: ['primary-teacher'], areas: [{ id: 'primary-area-4', name: '101教室' }] },
  ],
  ...more,
});

describe('a released plan', () => {
  it('has a task for each group and day, hidden until its day', async () => {
    const { world, send } = service();
    const count = async () => (await send('guard', 'patrol/anytime/count')).data;
    // The sample plans may have tasks of the same cycle, so only the increase is tested.
    const before = await count();
    await send('dispatcher', 'patrolOverview/createOverview', release({}));
    const after = await count();
    // Today brings one task for each group. The guard is in one of them, so `my` grows by 1 and
    // `school` by 2. The tasks for the day after tomorrow count in neither.
    expect([after.my.dayNew, after.school.dayNew]).toEqual([before.my.dayNew + 1, before.school.dayNew + 2]);

    // The lower-case `day` also tests the conversion to capitals. The new task was updated at its
    // release, which puts it ahead of older ones.
    const query = { size: 1, sort: 'updateTime DESC', filters: [{ name: 'type', value: 'day' }] };
    const [task] = (await send('guard', 'patrol/search/mine', query)).data.rows;
    expect(task).toMatchObject({ name: '放学前巡查', startDate: today, area: [{ id: 'primary-area-29' }] });
    // The task ends a second before the next midnight, so its end still belongs to today.
    expect(midnight(task.endDate)).toBe(today);
    expect(world.notifications.filter(({ recordId }) => recordId === task.id).map(({ to }) => to)).toEqual([
      'primary-guard',
      'primary-guard2',
    ]);
  });

  it('has weekly tasks from Monday to Sunday, cut off where the plan begins or ends', async () => {
    const { send } = service();
    // If this Monday is the 15th, the plan runs from Sunday the 7th to Tuesday the 16th. Its last
    // week starts no later than today, so all of its tasks have begun and are listed.
    const sunday = midnight(monday(today), -8);
    const tuesday = midnight(monday(today), 1);
    const plan = release({ type: 'WEEK', name: '跨周', startDate: sunday, endDate: tuesday });
    await send('dispatcher', 'patrolOverview/createOverview', plan);
    const query = { page: 0, filters: [{ name: 'name', value: '跨周' }], sort: 'startDate' };
    const { rows } = (await send('guard', 'patrol/search/mine', query)).data;
    // With the same dates: the 7th alone, the 8th to the 14th, then the 15th and 16th.
    expect(rows.map(({ startDate, endDate }: Json) => [startDate, midnight(endDate)])).toEqual([
      [sunday, sunday],
      [midnight(sunday, 1), midnight(sunday, 7)],
      [monday(today), tuesday],
    ]);
  });
});

describe('a patrol task', () => {
  it('keeps the answers of earlier drafts, and reports dangers when it is finished', async () => {
    const { world, send } = service();
    const { data: areas } = await send('guard', 'patrol/patrol-1-2-1/area');
    const [first, second] = areas[0].items;
    const answer = (item: Json, passed: number, description: string) => {
      const ids = { patrolAreaId: areas[0].id, patrolAreaItemId: item.id, areaId: areas[0].areaId };
      return { ...ids, passed, description, images: null, audio: null };
    };
    // Sends one answer at a time, so the second draft would erase the first if drafts replaced
    // each other.
    const save = (answers: Json) => send('guard', 'patrol/patrol-1-2-1/temp/save', { areaList: [answers] });
    await save(answer(first, 0, '岗亭没有人'));
    await save(answer(second, 1, '刚换过'));
    const { data: saved } = await send('guard', 'patrol/patrol-1-2-1/area');
    // One failed item is enough to make the whole area fail.
    expect(saved[0]).toMatchObject({ passed: false, items: [{ passed: false }, { passed: true }] });
    expect(JSON.parse(saved[0].items[0].dangerText)).toMatchObject({ description: '岗亭没有人' });

    // Remembers how many notifications there were, so that `slice` leaves only those caused by the
    // check.
    const reports = world.notifications.length;
    // Reuses the fields of the draft, but overwrites its `passed` and adds a state and a phone
    // number.
    const danger = { ...answer(first, 0, '岗亭没有人'), passed: undefined, state: 'CREATED', contactPhone: '1' };
    const check = { other: '', suggestion: '加一个人', areaList: [danger], dangerList: [] };
    expect(await send('guard', 'patrol/patrol-1-2-1/check', check)).toMatchObject({ status: 0 });
    expect(world.notifications.slice(reports).some(({ message }) => message.includes('岗亭没有人'))).toBe(true);
    expect((await send('guard', 'patrol/patrol-1-2-1/read')).data).toMatchObject({
      state: 'CHECKED',
      suggestion: '加一个人',
    });
  });

  // A row has a title, user, path, body and status, and a message where the exact text matters.
  // The rows need `patrol-1-1-1` to be finished, `patrol-1-2-1` to be open and `patrol-6-2-1` to
  // belong to another school.
  it.each<[string, string, string, Json, number, message?: string]>([
    ['a check by a member who does not belong to the task', 'teacher', 'patrol-1-2-1/check', {}, 1104],
    ['a draft for a finished task', 'guard', 'patrol-1-1-1/temp/save', {}, 409],
    [
      'a danger without an area',
      'guard',
      'patrol-1-2-1/check',
      { dangerList: [{ description: '滑' }] },
      400,
      '请填写隐患描述和隐患区域',
    ],
    [
      'a change of the members by a guard',
      'guard',
      'patrol-1-2-1/member/update',
      { memberIds: ['primary-vice'] },
      1104,
    ],
    ['reading a task of another school', 'guard', 'patrol-6-2-1/read', {}, 1104],
  ])('refuses %s', async (_, user, path, body, status, message = expect.any(String)) => {
    const { send } = service();
    // A refused request must not change anything, so the open tasks have to be equal before and
    // after it.
    const open = await send('guard', 'patrol/search/school', OPEN);
    expect(await send(user, `patrol/${path}`, body)).toMatchObject({ status, message });
    expect(await send('guard', 'patrol/search/school', OPEN)).toEqual(open);
  });
});
