/*
 * Turns plans into tasks, and answers requests for lists, counts, details and members of tasks.
 * `create` combines the periods of a plan with its groups and stores the tasks in one Map, which
 * the routes and the returned functions share. Lists and counts read it through `begunTasks`, so a
 * task exists from the release on but shows up only when its period starts. Requests for a single
 * task go through `find`, which checks the school. `findOwn` also demands that the caller is a
 * member and the task is open. Both return the stored object itself, so changes to it take effect
 * at once.
 */
import { firstOfMonth, midnight, monday } from './calendar.ts';
import { CYCLES, checkMembers, groupsToJson, withCapitalCycles, type Group, type Plan } from './patrol-plans.ts';
import { search, select, type SearchQuery } from './query.ts';
import { refuse, requireFields, type Call, type Json, type Service } from './router.ts';
import type { Member, World } from './school.ts';

/**
 * The work of one group in one period. `plan` and `group` are shared with other tasks, but
 * `members` is built for each task, so that it can change for one task alone.
 */
export interface Task {
  id: string;
  plan: Plan;
  group: Group;
  /**
   * Once it is CHECKED, `checkOpen` refuses further changes.
   */
  state: 'NEW' | 'CHECKED';
  /** Whether the task counts as a to-do. Lists of tasks also contain disabled ones, unless the app filters them out. */
  enable: boolean;
  startDate: number;
  /**
   * One second before the period ends, so that it still falls on the last day.
   */
  endDate: number;
  /**
   * At first the start of the period or the release, whichever is later. A plan released today at
   * 10:00 for today and tomorrow gives 10:00 today and 0:00 tomorrow.
   */
  updateTime: number;
  /**
   * The leader comes first, also after the members have been replaced.
   */
  members: { userId: string; type: 'LEADER' | 'MEMBER' }[];
  /** By the id of the item: `{ passed, text }`, or in a SECURITY plan the whole item. */
  answers: Map<string, Json>;
  other: string;
  suggestion: string;
}

/**
 * Turns a syntax error into a refusal with status 400. Any valid JSON passes, even `null` or a
 * number.
 */
export function parseJson(text: string): Json {
  try {
    return JSON.parse(text);
  } catch {
    throw refuse(400, '巡查内容无法识别');
  }
}

/** Returns the periods of a plan's tasks. `until` is the midnight after the last day. */
function periods({ type, startDate, endDate, dateList, timeStr }: Plan): [from: number, until: number][] {
  // A month runs from its entry to the first of the next month. `endDate` plays no part.
  if (type === 'MONTH') return (dateList ?? [startDate]).map((month) => [month, firstOfMonth(month, 1)]);
  if (type === 'WEEK') {
    const weeks: [number, number][] = [];
    const end = midnight(endDate, 1);
    // Each week starts where the one before ended. The first ends at the next Monday, and the last
    // is cut off at `end`. From a Sunday to the Tuesday nine days later, this gives the Sunday
    // alone, a full week, then Monday and Tuesday.
    for (let from = startDate; from < end; from = weeks.at(-1)![1]) {
      weeks.push([from, Math.min(midnight(monday(from), 7), end)]);
    }
    return weeks;
  }
  // Only a SPECIAL plan has its days in `timeStr`. If there is no `time` in it, the days are found
  // as in a DAY plan.
  const special: string = type === 'SPECIAL' ? (parseJson(timeStr).time ?? '') : '';
  // Dates with slashes are read as local time, so they give local midnights. `2026-12-30` would be
  // midnight in UTC instead.
  const days = special ? special.split(',').map((day) => new Date(day).getTime()) : (dateList ?? [startDate]);
  return days.map((day) => [day, midnight(day, 1)]);
}

/** Returns an entry for each kind of device and area that a task checks, with the devices. */
export const deviceEntriesOf = (world: World, { id, group }: Task) =>
  (group.devices ?? []).map((entry, index) => ({
    entry: { id: `${id}.${index + 1}`, ...entry },
    units: world.units.filter(
      ({ deviceId, areaId, state }) => deviceId === entry.deviceId && areaId === entry.areaId && state !== 'SCRAPPED',
    ),
  }));

export type PatrolTasks = ReturnType<typeof patrolTasks>;

/** Adds the routes for lists of tasks, their counts and their members. */
export function patrolTasks(service: Service<Call>, world: World) {
  // By id, in order of release, then period, then group.
  const tasks = new Map<string, Task>();

  // Expects ids of existing members, which `checkMembers` has ensured before both calls. The
  // notification takes its time from `updateTime`.
  const notifyMembers = ({ id, plan, updateTime }: Task, ids: string[]) =>
    world.notify(
      ids.map((member) => world.member(member)!),
      { message: `您有新的巡查任务：${plan.name}`, appBundleId: 'patrol', recordId: id, createTime: updateTime },
    );
  /** Creates a task for each group and period of a plan. */
  const create = (plan: Plan): Task[] =>
    periods(plan).flatMap(([from, until], period) =>
      plan.groups.map((group, index) => {
        // The numbers in the id count from 1: the second period and first group of `plan-1` give
        // `patrol-1-2-1`.
        const task: Task = {
          id: `${plan.id.replace('plan', 'patrol')}-${period + 1}-${index + 1}`,
          plan,
          group,
          state: 'NEW',
          enable: true,
          startDate: from,
          endDate: until - 1000,
          updateTime: Math.max(from, plan.createTime),
          members: group.memberIds.map((userId, place) => ({ userId, type: place ? 'MEMBER' : 'LEADER' })),
          answers: new Map(),
          other: '',
          suggestion: '',
        };
        tasks.set(task.id, task);
        // Only a period that is running now is announced. Past periods, as in the sample plans,
        // and future ones send nothing here.
        if (hasBegun(task) && until > Date.now()) notifyMembers(task, group.memberIds);
        return task;
      }),
    );

  /** Future tasks aren't listed. */
  const hasBegun = ({ startDate }: Task) => startDate <= Date.now();
  // Filtered anew on each call, because tasks begin as time passes.
  const begunTasks = () => [...tasks.values()].filter(hasBegun);
  // Goes by the members of the task, not of its group, so whoever was replaced no longer counts.
  const isMember = ({ members }: Task, { id }: Member) => members.some(({ userId }) => userId === id);
  const tasksOfSchool = (domain: string) => begunTasks().filter(({ plan }) => plan.domain === domain);
  const tasksOfMember = (member: Member) => begunTasks().filter((task) => isMember(task, member));

  // Merges a task with its plan for the app, without members and answers. Only the task's own
  // group is passed on, so `area` doesn't show the places of other groups.
  const toJson = ({ id, plan, group, state, enable, startDate, endDate, updateTime, other, suggestion }: Task) => {
    const { name, domain, type, patrolType, timeStr, remark } = plan;
    return {
      id,
      name,
      domain,
      type,
      patrolType,
      state,
      startDate,
      endDate,
      timeStr,
      remark,
      updateTime,
      other,
      suggestion,
      patrolOverviewId: plan.id,
      enable,
      school: { name: world.school(domain).name },
      ...groupsToJson(patrolType, [group]),
    };
  };
  // A row can have several areas, and one of them in `areaIds` is enough. This happens before
  // `search`, so that pages are cut from the matching rows. An empty `areaIds` matches nothing,
  // while a missing one keeps all rows.
  const page = (list: Task[], body: SearchQuery & { areaIds?: string[] }) => {
    const rows = list.map(toJson);
    const { areaIds } = body;
    return search(
      areaIds ? rows.filter(({ area }) => area.some(({ id }) => areaIds.includes(id))) : rows,
      withCapitalCycles(body),
    );
  };
  // Disabled tasks count in neither state. Callers give only the criteria they have: `countCycles`
  // a type, `countOf` the id of a plan, and the count by month neither.
  const countStates = (list: Task[], { type, patrolOverviewId }: Json) => {
    const filters = [
      { name: 'enable', value: true },
      { name: 'type', value: type },
      { name: 'patrolOverviewId', value: patrolOverviewId },
    ];
    const rows = select(list.map(toJson), withCapitalCycles({ filters }));
    const count = (state: Task['state']) => rows.filter((row) => row.state === state).length;
    return { NEW: count('NEW'), CHECKED: count('CHECKED') };
  };
  /** Counts the open and the finished tasks of each cycle as "dayNew", "dayChecked" and so on. */
  const countCycles = (list: Task[]) =>
    Object.fromEntries(
      CYCLES.flatMap((type) => {
        const { NEW, CHECKED } = countStates(list, { type });
        return [
          [`${type.toLowerCase()}New`, NEW],
          [`${type.toLowerCase()}Checked`, CHECKED],
        ];
      }),
    );
  const countAll = ({ member, school }: Call) => ({
    my: countCycles(tasksOfMember(member)),
    school: countCycles(tasksOfSchool(school.id)),
  });

  // Covers all members of the account, whereas `mine` covers only the member who makes the call.
  // Finished tasks stay in, unless the query filters them out.
  service.post('/v1/patrol/search/todo', ({ account, body }) =>
    page(
      account.members.flatMap(tasksOfMember).filter(({ enable }) => enable),
      body,
    ),
  );
  service.post('/v1/patrol/search/mine', ({ member, body }) => page(tasksOfMember(member), body));
  service.post('/v1/patrol/search/school', ({ school, body }) => page(tasksOfSchool(school.id), body));
  const countCycle = (list: Task[], body: Json) => {
    requireFields(body, 'type');
    return countStates(list, body);
  };
  service.post('/v1/patrol/count/mine', ({ member, body }) => countCycle(tasksOfMember(member), body));
  service.post('/v1/patrol/count/school', ({ school, body }) => countCycle(tasksOfSchool(school.id), body));
  service.post('/v1/patrol/anytime/count', countAll);
  service.post('/security-app/v1/security/patrol/count', countAll);
  service.post('/v1/patrol/search/allTodo', ({ account }) => {
    const open = account.members.flatMap(tasksOfMember).filter(({ state, enable }) => enable && state === 'NEW');
    // Newest first, so `last` is the latest open task. Without open tasks it is undefined, and
    // `totalNum` is 0.
    const [last] = open.sort((a, b) => b.updateTime - a.updateTime);
    return { totalNum: open.length, totalState: last?.state, totalMessage: last?.plan.name };
  });
  service.post('/v1/patrol/countByMonth/school', ({ school, body }) =>
    Object.fromEntries(
      (body as string[]).map((month) => {
        // `2026-03` gives 2026 and 3. Months of a Date count from 0, so March is 2.
        const [year, number] = month.split('-').map(Number);
        const first = new Date(year!, number! - 1).getTime();
        // A task counts in the month in which it starts, even if its week reaches into the next.
        const list = tasksOfSchool(school.id).filter(({ startDate }) => firstOfMonth(startDate) === first);
        return [month, Object.entries(countStates(list, {})).map(([state, num]) => ({ state, num }))];
      }),
    ),
  );

  // Also finds tasks that haven't begun, and doesn't ask whether the caller is a member.
  const find = (id: string, { school }: Call): Task => {
    const task = tasks.get(id);
    if (!task) throw refuse(404, '该任务已被删除');
    if (task.plan.domain !== school.id) throw refuse(1104, '您没有对应操作权限');
    return task;
  };
  const checkOpen = ({ state }: Task) => {
    if (state !== 'NEW') throw refuse(409, '该任务已巡查，请刷新后重试');
  };

  service.post('/v1/patrol/:id/read', (call) => {
    // Here an unknown id is answered with null, not with the 404 of `find`.
    if (!tasks.has(call.params.id)) return null;
    const task = find(call.params.id, call);
    const devices = deviceEntriesOf(world, task);
    // Counts single devices, not entries: an entry with three matching units adds 3.
    const deviceCount = devices.flatMap(({ units }) => units).length;
    // If there are no devices, the spread value is 0, which adds no fields.
    return { ...toJson(task), ...(devices.length && { device: devices.map(({ entry }) => entry), deviceCount }) };
  });
  service.post('/v1/patrol/:id/owner', (call) =>
    find(call.params.id, call).members.map((member) => ({
      id: `${call.params.id}-${member.userId}`,
      ...member,
      user: { name: world.member(member.userId)?.name },
    })),
  );
  /** Replaces the members of a task, but not its leader. */
  service.post('/v1/patrol/:id/member/update', (call) => {
    const { member, body } = call;
    const task = find(call.params.id, call);
    if (!world.hasPermission(member, 'patrol:update')) throw refuse(1104, '您没有对应操作权限');
    checkOpen(task);
    checkMembers(world, body.memberIds, member.domain);
    // Kept because `task.members` is replaced before the new members are worked out.
    const former = task.members;
    const leader = former.filter(({ type }) => type === 'LEADER');
    // The leader stays without being asked for, and isn't added twice. With leader a and member b,
    // the ids a and c leave a as leader and c as member, and only c is notified.
    const chosen = (body.memberIds as string[]).filter((id) => id !== leader[0]?.userId);
    task.members = [...leader, ...chosen.map((userId) => ({ userId, type: 'MEMBER' as const }))];
    notifyMembers(
      { ...task, updateTime: Date.now() },
      chosen.filter((id) => !former.some(({ userId }) => userId === id)),
    );
  });

  return {
    create,
    find,
    /** Returns the open task in the path of a request. Refuses users who aren't its members. */
    findOwn: (call: Call): Task => {
      // The order decides which refusal a user sees: unknown task, other school, not a member,
      // already finished.
      const task = find(call.params['id']!, call);
      if (!isMember(task, call.member)) throw refuse(1104, '您不是该任务的巡查人员');
      checkOpen(task);
      return task;
    },
    /** Counts the open and the finished tasks of a plan. */
    countOf: ({ id, domain }: Plan) => countStates(tasksOfSchool(domain), { patrolOverviewId: id }),
  };
}
