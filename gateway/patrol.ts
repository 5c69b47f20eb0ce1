import { firstOfMonth, isHoliday, midnight, monday } from './calendar.ts';
import { checksOf } from './danger.ts';
import { search, select, type SearchQuery } from './query.ts';
import { refuse, requireFields, type Call, type Feature, type Json } from './router.ts';
import { INDICATORS, samplePlans } from './sample-patrols.ts';
import type { Member } from './school.ts';

/* Patrols. When a plan is released, each group gets one task for each day, week or month of the plan. */

const CYCLES = ['DAY', 'WEEK', 'MONTH', 'SPECIAL'] as const;
export type Cycle = (typeof CYCLES)[number];
export type PatrolType = 'AREA' | 'SECURITY' | 'DEVICE';

/** Members who patrol together. The `patrolType` determines whether `areas`, `securityIds` or `devices` is set. */
interface Group {
  memberIds: string[];
  areas?: { id: string; name: string }[];
  securityIds?: string[];
  devices?: { name: string; deviceId: string; groupName: string; areaName: string; areaId: string }[];
}

/** A plan as the app sends it. Each date is the start of a day or month. */
export interface Release {
  type: Cycle;
  name: string;
  patrolType: PatrolType;
  startDate: number;
  endDate: number;
  groups: Group[];
  /** JSON text, such as `{"time":"2026/12/30,2026/12/31"}` in a SPECIAL plan. */
  timeStr: string;
  remark?: string;
  dateList?: number[];
}

interface Plan extends Release {
  id: string;
  domain: string;
  createBy: string;
  createTime: number;
}

interface Task {
  id: string;
  plan: Plan;
  group: Group;
  state: 'NEW' | 'CHECKED';
  /** Whether the task counts as a to-do. Lists of tasks also contain disabled ones, unless the app filters them out. */
  enable: boolean;
  startDate: number;
  endDate: number;
  updateTime: number;
  members: { userId: string; type: 'LEADER' | 'MEMBER' }[];
  /** By the id of the item: `{ passed, text }`, or in a SECURITY plan the whole item. */
  answers: Map<string, Json>;
  other: string;
  suggestion: string;
}

/** The fields that a plan needs because of its `type` or `patrolType`. */
const CYCLE_FIELDS = { DAY: ['autoComplete', 'dateList'], WEEK: ['autoComplete'], MONTH: ['dateList'], SPECIAL: [] };
const CONTENT_FIELDS = {
  AREA: ['groups.areas.name'],
  SECURITY: ['groups.securityIds'],
  DEVICE: ['name', 'deviceId', 'groupName', 'areaName'].map((field) => `groups.devices.${field}`),
};

/** The fields of each answer for an area or a device. */
const ANSWER_FIELDS = ['areaId', 'description', 'images', 'audio'];

/** Returns the periods of a plan's tasks. `until` is the midnight after the last day. */
function periods({ type, startDate, endDate, dateList, timeStr }: Release): [from: number, until: number][] {
  if (type === 'MONTH') return (dateList ?? [startDate]).map((month) => [month, firstOfMonth(month, 1)]);
  if (type === 'WEEK') {
    const weeks: [number, number][] = [];
    const end = midnight(endDate, 1);
    for (let from = startDate; from < end; from = weeks.at(-1)![1]) {
      weeks.push([from, Math.min(midnight(monday(from), 7), end)]);
    }
    return weeks;
  }
  const special: string = type === 'SPECIAL' ? (parse(timeStr).time ?? '') : '';
  const days = special ? special.split(',').map((day) => new Date(day).getTime()) : (dateList ?? [startDate]);
  return days.map((day) => [day, midnight(day, 1)]);
}

const unique = <T extends { id: string }>(list: T[]) => [...new Map(list.map((each) => [each.id, each])).values()];
const parse = (text: string): Json => {
  try {
    return JSON.parse(text);
  } catch {
    throw refuse(400, '巡查内容无法识别');
  }
};
const detailsOf = ({ description = '', images = '', audio = '', audioLength = '' }: Json) =>
  JSON.stringify({ description, images, audio, audioLength });

export const patrol: Feature = ({ patrol }, world) => {
  const plans: Plan[] = [];
  const tasks = new Map<string, Task>();

  const release = (body: Release, by: Member, createTime = Date.now()): Plan => {
    const { name, type, patrolType, startDate, groups = [] } = body;
    if (!name || !startDate || !groups.length || !CYCLES.includes(type)) throw refuse(400, '请把信息填写完整');
    for (const { memberIds, areas, securityIds, devices } of groups) {
      checkMembers(memberIds, by.domain);
      const content = { AREA: areas, SECURITY: securityIds, DEVICE: devices }[patrolType];
      if (!content?.length) throw refuse(400, '请选择检查内容');
      const places = [...(areas ?? []).map(({ id }) => id), ...(devices ?? []).map(({ areaId }) => areaId)];
      if (places.some((id) => world.area(id)?.domain !== by.domain)) throw refuse(400, '只能选择本校区域');
    }
    const plan: Plan = { ...body, id: `plan-${plans.length + 1}`, domain: by.domain, createBy: by.id, createTime };
    plans.push(plan);
    periods(plan).forEach(([from, until], period) =>
      groups.forEach((group, index) => {
        const id = `patrol-${plans.length}-${period + 1}-${index + 1}`;
        const task: Task = {
          id,
          plan,
          group,
          state: 'NEW',
          enable: true,
          startDate: from,
          endDate: until - 1000,
          updateTime: Math.max(from, createTime),
          members: group.memberIds.map((userId, place) => ({ userId, type: place ? 'MEMBER' : 'LEADER' })),
          answers: new Map(),
          other: '',
          suggestion: '',
        };
        tasks.set(id, task);
        if (hasBegun(task) && until > Date.now()) notifyMembers(task, group.memberIds);
      }),
    );
    return plan;
  };
  const checkMembers = (ids: Json, domain: string) => {
    if (!Array.isArray(ids) || !ids.length) throw refuse(400, '请选择人员');
    if (ids.some((id) => world.member(id)?.domain !== domain)) throw refuse(400, '只能选择本校人员');
  };
  const notifyMembers = ({ id, plan, updateTime }: Task, ids: string[]) =>
    world.notify(
      ids.map((member) => world.member(member)!),
      { message: `您有新的巡查任务：${plan.name}`, appBundleId: 'patrol', recordId: id, createTime: updateTime },
    );

  /** Future tasks aren't listed. */
  const hasBegun = ({ startDate }: Task) => startDate <= Date.now();
  const begunTasks = () => [...tasks.values()].filter(hasBegun);
  const isMember = ({ members }: Task, { id }: Member) => members.some(({ userId }) => userId === id);
  const tasksOfSchool = (domain: string) => begunTasks().filter(({ plan }) => plan.domain === domain);
  const tasksOfMember = (member: Member) => begunTasks().filter((task) => isMember(task, member));

  const groupsToJson = (patrolType: PatrolType, groups: readonly Group[]) => ({
    area: unique(
      groups.flatMap(({ areas = [], devices = [] }) => [
        ...areas.map(({ id, name }) => ({ id, name })),
        ...devices.map(({ areaId, areaName }) => ({ id: areaId, name: areaName })),
      ]),
    ),
    ...(patrolType === 'SECURITY' && {
      patrolSecurity: groups.flatMap(({ securityIds = [] }) => securityIds.map((id) => pointOf(id))),
    }),
  });
  const pointOf = (id: string) => {
    const point = INDICATORS.find(({ children }) => children.some((child) => child.id === id));
    const child = point?.children.find((each) => each.id === id);
    if (!point || !child) throw refuse(400, '没有这个评估项');
    return {
      securityPointId: point.id,
      securityPointName: point.label,
      securityPointChildId: id,
      securityPointChildName: child.label,
      items: child.items,
    };
  };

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
  /** The app sends some cycles in lower case. */
  const withCapitalCycles = (query: SearchQuery): SearchQuery => ({
    ...query,
    filters: query.filters?.map((filter) =>
      filter.name === 'type' ? { ...filter, value: String(filter.value ?? '').toUpperCase() } : filter,
    ),
  });
  const page = (list: Task[], body: SearchQuery & { areaIds?: string[] }) => {
    const rows = list.map(toJson);
    const { areaIds } = body;
    return search(
      areaIds ? rows.filter(({ area }) => area.some(({ id }) => areaIds.includes(id))) : rows,
      withCapitalCycles(body),
    );
  };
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

  patrol.post('/v1/patrolOverview/createOverview', ({ member, body }) => {
    checkRight(member, 'patrol:create');
    const { type, patrolType } = body as Release;
    requireFields(body, 'endDate', 'timeStr', 'patrolCount', 'groups.name');
    requireFields(body, ...(CYCLE_FIELDS[type] ?? []), ...(CONTENT_FIELDS[patrolType] ?? []));
    release(body, member);
  });
  patrol.post('/v1/patrolOverview/search', ({ school, body }) => {
    const rows = plans
      .filter(({ domain }) => domain === school.id)
      .map((plan) => {
        const { id, name, type, patrolType, startDate, endDate, createBy, createTime, groups } = plan;
        const { NEW, CHECKED } = countStates(tasksOfSchool(school.id), { patrolOverviewId: id });
        return {
          id,
          name,
          type,
          patrolType,
          startDate,
          endDate,
          createTime,
          checked: CHECKED,
          unchecked: NEW,
          updateBy: createBy,
          creator: { name: world.member(createBy)?.name },
          ...groupsToJson(patrolType, groups),
        };
      });
    return search(rows, { sort: 'createTime DESC', ...withCapitalCycles(body) });
  });
  patrol.post('/v1/patrol/security/tree', () =>
    INDICATORS.map(({ children, ...point }) => ({
      ...point,
      children: children.map(({ id, label }) => ({ id, label })),
    })),
  );
  patrol.post('/v1/patrol/holiday', ({ body }) => {
    requireFields(body, 'startDate', 'endDate');
    const days = [];
    for (let day = midnight(body.startDate); day <= body.endDate; day = midnight(day, 1)) {
      if (isHoliday(day)) days.push({ day });
    }
    return days;
  });

  patrol.post('/v1/patrol/search/todo', ({ account, body }) =>
    page(
      account.members.flatMap(tasksOfMember).filter(({ enable }) => enable),
      body,
    ),
  );
  patrol.post('/v1/patrol/search/mine', ({ member, body }) => page(tasksOfMember(member), body));
  patrol.post('/v1/patrol/search/school', ({ school, body }) => page(tasksOfSchool(school.id), body));
  const countCycle = (list: Task[], body: Json) => {
    requireFields(body, 'type');
    return countStates(list, body);
  };
  patrol.post('/v1/patrol/count/mine', ({ member, body }) => countCycle(tasksOfMember(member), body));
  patrol.post('/v1/patrol/count/school', ({ school, body }) => countCycle(tasksOfSchool(school.id), body));
  patrol.post('/v1/patrol/anytime/count', countAll);
  patrol.post('/security-app/v1/security/patrol/count', countAll);
  patrol.post('/v1/patrol/search/allTodo', ({ account }) => {
    const open = account.members.flatMap(tasksOfMember).filter(({ state, enable }) => enable && state === 'NEW');
    const [last] = open.sort((a, b) => b.updateTime - a.updateTime);
    return { totalNum: open.length, totalState: last?.state, totalMessage: last?.plan.name };
  });
  patrol.post('/v1/patrol/countByMonth/school', ({ school, body }) =>
    Object.fromEntries(
      (body as string[]).map((month) => {
        const [year, number] = month.split('-').map(Number);
        const first = new Date(year!, number! - 1).getTime();
        const list = tasksOfSchool(school.id).filter(({ startDate }) => firstOfMonth(startDate) === first);
        return [month, Object.entries(countStates(list, {})).map(([state, num]) => ({ state, num }))];
      }),
    ),
  );

  const find = (id: string, { school }: Call): Task => {
    const task = tasks.get(id);
    if (!task) throw refuse(404, '该任务已被删除');
    if (task.plan.domain !== school.id) throw refuse(1104, '您没有对应操作权限');
    return task;
  };
  const checkRight = (member: Member, right: string) => {
    if (!world.hasPermission(member, right)) throw refuse(1104, '您没有对应操作权限');
  };
  const checkOpen = ({ state }: Task) => {
    if (state !== 'NEW') throw refuse(409, '该任务已巡查，请刷新后重试');
  };
  const ownTask = (call: Call): Task => {
    const task = find(call.params['id']!, call);
    if (!isMember(task, call.member)) throw refuse(1104, '您不是该任务的巡查人员');
    checkOpen(task);
    return task;
  };

  const passes = ({ answers }: Task, id: string): boolean => answers.get(id)?.passed ?? true;
  const answerFields = (task: Task, id: string, text: 'dangerText' | 'repairText') => ({
    passed: passes(task, id),
    ...(task.answers.has(id) && { [text]: task.answers.get(id).text }),
  });
  const areasOf = (task: Task) =>
    (task.group.areas ?? []).map(({ id: areaId, name }) => {
      const id = `${task.id}-${areaId}`;
      const checks = checksOf(name);
      if (!checks.length) return { id, name, areaId, ...answerFields(task, id, 'dangerText') };
      const items = checks.map((check, index) => {
        const item = `${id}-check-${index + 1}`;
        return { id: item, name: check, ...answerFields(task, item, 'dangerText') };
      });
      return { id, name, areaId, passed: items.every(({ passed }) => passed), items };
    });
  const risksOf = ({ id, group, answers }: Task) =>
    (group.securityIds ?? []).map((security) => {
      const { items, ...point } = pointOf(security);
      const row = `${id}-${security}`;
      return { id: row, ...point, items: items.map((item) => ({ ...item, ...answers.get(`${row}-${item.id}`) })) };
    });
  const deviceGroupsOf = ({ id, group }: Task) =>
    (group.devices ?? []).map((entry, index) => ({ id: `${id}.${index + 1}`, ...entry }));
  const unitsOf = (task: Task, { id, deviceId, areaId }: Json) =>
    world.units
      .filter((unit) => unit.deviceId === deviceId && unit.areaId === areaId && unit.state !== 'SCRAPPED')
      .map((unit) => {
        const item = `${id}-${unit.id}`;
        const { code } = unit;
        return { id: item, patrolDeviceId: id, itemId: unit.id, code, ...answerFields(task, item, 'repairText') };
      });

  patrol.post('/v1/patrol/:id/read', (call) => {
    if (!tasks.has(call.params.id)) return null;
    const task = find(call.params.id, call);
    const device = deviceGroupsOf(task);
    const deviceCount = device.reduce((sum, entry) => sum + unitsOf(task, entry).length, 0);
    return { ...toJson(task), ...(device.length && { device, deviceCount }) };
  });
  patrol.post('/v1/patrol/:id/owner', (call) =>
    find(call.params.id, call).members.map((member) => ({
      id: `${call.params.id}-${member.userId}`,
      ...member,
      user: { name: world.member(member.userId)?.name },
    })),
  );
  patrol.post('/v1/patrol/:id/area', (call) => areasOf(find(call.params.id, call)));
  patrol.post('/v1/patrol/:id/security', (call) =>
    risksOf(find(call.params.id, call)).map(({ items, ...row }) => ({ ...row, detail: JSON.stringify(items) })),
  );
  patrol.post('/v1/patrol/device/:id/item', (call) => {
    const task = find(call.params.id.split('.')[0]!, call);
    const entry = deviceGroupsOf(task).find(({ id }) => id === call.params.id);
    return entry && unitsOf(task, entry);
  });

  /** Replaces the members of a task, but not its leader. */
  patrol.post('/v1/patrol/:id/member/update', (call) => {
    const { member, body } = call;
    const task = find(call.params.id, call);
    checkRight(member, 'patrol:update');
    checkOpen(task);
    checkMembers(body.memberIds, member.domain);
    const former = task.members;
    const leader = former.filter(({ type }) => type === 'LEADER');
    const chosen = (body.memberIds as string[]).filter((id) => id !== leader[0]?.userId);
    task.members = [...leader, ...chosen.map((userId) => ({ userId, type: 'MEMBER' as const }))];
    notifyMembers(
      { ...task, updateTime: Date.now() },
      chosen.filter((id) => !former.some(({ userId }) => userId === id)),
    );
  });

  /** Returns the answers in a request with their item ids. Refuses items of other tasks. */
  const answersIn = (task: Task, { areaList = [], deviceList = [], securityList = [] }: Json): [string, Json][] => {
    const known = new Set([
      ...areasOf(task).flatMap(({ id, items }) => items?.map((item) => item.id) ?? id),
      ...deviceGroupsOf(task).flatMap((entry) => unitsOf(task, entry).map(({ id }) => id)),
      ...risksOf(task).flatMap(({ id, items }) => items.map((item) => `${id}-${item.id}`)),
    ]);
    const answers = [
      ...[...areaList, ...deviceList].map((answer: Json) => [
        answer.patrolAreaItemId || answer.patrolAreaId || answer.patrolDeviceItemId,
        { passed: Number(answer.passed ?? 0) === 1, text: detailsOf(answer) },
      ]),
      ...securityList.flatMap(({ id, detail }: Json) => parse(detail).map((item: Json) => [`${id}-${item.id}`, item])),
    ] as [string, Json][];
    if (answers.some(([id]) => !known.has(id))) throw refuse(400, '巡查内容不属于该任务');
    return answers;
  };

  const checkAnswers = ({ areaList = [], deviceList = [] }: Json) => {
    requireFields(areaList, ...ANSWER_FIELDS, 'patrolAreaId');
    requireFields(deviceList, ...ANSWER_FIELDS, 'patrolDeviceId', 'equipmentId');
  };
  patrol.post('/v1/patrol/:id/temp/save', (call) => {
    const task = ownTask(call);
    checkAnswers(call.body);
    for (const [id, answer] of answersIn(task, call.body)) task.answers.set(id, answer);
  });

  /**
   * For areas and devices, the request contains only failures. A failure that only a draft contains has been corrected
   * since, and counts as passed.
   */
  const finish = (task: Task, body: Json, updateTime = Date.now()) => {
    const answers = new Map(answersIn(task, body));
    for (const [id, { passed }] of task.answers) if (passed === false) task.answers.delete(id);
    for (const [id, answer] of answers) task.answers.set(id, answer);
    const { other = '', suggestion = '' } = body;
    Object.assign(task, { state: 'CHECKED', other, suggestion, updateTime });
  };
  patrol.post('/v1/patrol/:id/check', (call) => {
    const task = ownTask(call);
    const reports = reportsIn(call.body, call.member.domain);
    requireFields(call.body, 'other', 'suggestion', 'dangerList');
    requireFields(call.body.dangerList, 'images', 'audio', 'state', 'contactPhone');
    checkAnswers(call.body);
    finish(task, call.body);
    for (const [kind, report] of reports) world.reportCreators.get(kind)?.(report, call.member);
  });
  const reportsIn = (body: Json, domain: string): ['danger' | 'repair', Json][] => {
    const { areaList = [], dangerList = [], deviceList = [], securityList = [] } = body;
    const risks = securityList
      .flatMap(({ detail }: Json) => parse(detail))
      .filter(({ point, score }: Json) => parseFloat(point) < score)
      .map((risk: Json) => ({ ...risk, state: 'CREATED' }));
    const withAreas = (report: Json) => ({ ...report, areaIds: String(report.areaId ?? '').split(',') });
    const dangers = [...areaList, ...risks, ...dangerList].map(withAreas);
    if (dangers.some(({ description, areaIds }) => !description || world.area(areaIds[0])?.domain !== domain)) {
      throw refuse(400, '请填写隐患描述和隐患区域');
    }
    if (deviceList.some(({ description }: Json) => !description)) throw refuse(400, '请填写故障描述');
    // devices that are being repaired aren't reported again
    const broken = deviceList.filter(({ equipmentId }: Json) =>
      world.units.some(({ id, state }) => id === equipmentId && state !== 'REPAIRING'),
    );
    return [
      ...dangers.map((danger) => ['danger', danger] as ['danger', Json]),
      ...broken.map((repair: Json) => ['repair', withAreas(repair)]),
    ];
  };

  for (const { by, missed, disabled, ...plan } of samplePlans(world)) {
    const released = release(plan, world.member(by)!, plan.startDate - 16 * 3_600_000);
    const past = [...tasks.values()].filter((task) => task.plan === released && task.endDate < Date.now());
    past.forEach((task, index) => {
      task.enable = index !== disabled;
      if (!missed?.includes(index)) finish(task, sampleCheck(task, index), task.startDate + 9 * 3_600_000);
    });
  }
  /** Returns the answers of a finished sample task. Some items fail. */
  function sampleCheck(task: Task, index: number): Json {
    const found = (description: string) => ({ description, images: world.photo(description) });
    const [area] = areasOf(task);
    const [entry] = deviceGroupsOf(task);
    const unit = entry && unitsOf(task, entry)[0];
    const gate = world.areas.find(({ domain, name }) => domain === task.plan.domain && name === '门卫室');
    return {
      suggestion: index % 3 ? '' : '建议雨天增加一次巡查',
      ...(area &&
        index % 4 === 0 && {
          areaList: [{ patrolAreaId: area.id, patrolAreaItemId: area.items?.[0]?.id, ...found('地面有积水') }],
        }),
      ...(unit && { deviceList: [{ patrolDeviceItemId: unit.id, ...found('压力指针在红区') }] }),
      securityList: risksOf(task).map(({ id, items }, row) => ({
        id,
        detail: JSON.stringify(
          items.map((item, place) =>
            row + place
              ? { ...item, point: item.score }
              : { ...item, point: 1.5, areaId: gate?.id, ...found('记录缺两天') },
          ),
        ),
      })),
    };
  }
};
