/*
 * Releases patrol plans and lists them with their progress. A create request passes the checks of
 * its fields, then `release` checks the members, content and areas of the groups, stores the plan
 * and hands it to `tasks.create`, which makes the tasks. The plans stay in one array in memory,
 * shared by `release` and the search route. The search asks `tasks` for fresh counts instead of
 * keeping them on the plan. The sample data calls the returned `release` directly, and so skips
 * the checks of permission and fields in the route.
 */
import { isHoliday, midnight } from './calendar.ts';
import type { PatrolTasks } from './patrol-tasks.ts';
import { search, type SearchQuery } from './query.ts';
import { refuse, requireFields, type Call, type Json, type Service } from './router.ts';
import { INDICATORS } from './sample-patrols.ts';
import type { Member, World } from './school.ts';

/**
 * `release` refuses a type that isn't listed here, and the counts of tasks per cycle follow this
 * list.
 */
export const CYCLES = ['DAY', 'WEEK', 'MONTH', 'SPECIAL'] as const;
type PatrolType = 'AREA' | 'SECURITY' | 'DEVICE';

/** Members who patrol together. The `patrolType` determines whether `areas`, `securityIds` or `devices` is set. */
export interface Group {
  /**
   * The first one becomes the leader of the group's tasks.
   */
  memberIds: string[];
  areas?: { id: string; name: string }[];
  securityIds?: string[];
  devices?: { name: string; deviceId: string; groupName: string; areaName: string; areaId: string }[];
}

/** A plan as the app sends it. Each date is the start of a day or month. */
export interface Release {
  type: (typeof CYCLES)[number];
  name: string;
  patrolType: PatrolType;
  startDate: number;
  endDate: number;
  groups: Group[];
  /** JSON text, such as `{"time":"2026/12/30,2026/12/31"}` in a SPECIAL plan. */
  timeStr: string;
  remark?: string;
  /**
   * The first moments of the days or, in a MONTH plan, of the months. If it is missing,
   * `startDate` is the only one. A WEEK plan ignores it.
   */
  dateList?: number[];
}

/**
 * The tasks of a plan hold a reference to this object, so a change to it would show in all of
 * them.
 */
export interface Plan extends Release {
  id: string;
  domain: string;
  createBy: string;
  createTime: number;
}

/** The fields that a plan needs because of its `type` or `patrolType`. */
const CYCLE_FIELDS = { DAY: ['autoComplete', 'dateList'], WEEK: ['autoComplete'], MONTH: ['dateList'], SPECIAL: [] };
const CONTENT_FIELDS = {
  AREA: ['groups.areas.name'],
  SECURITY: ['groups.securityIds'],
  DEVICE: ['name', 'deviceId', 'groupName', 'areaName'].map((field) => `groups.devices.${field}`),
};

/** The app sends some cycles in lower case. */
export const withCapitalCycles = (query: SearchQuery): SearchQuery => ({
  ...query,
  filters: query.filters?.map((filter) =>
    filter.name === 'type' ? { ...filter, value: String(filter.value ?? '').toUpperCase() } : filter,
  ),
});

/**
 * Throws unless `ids` is a nonempty array of members of `domain`. If no member is found for an id,
 * undefined is compared with the domain, so that id is refused, too.
 */
export function checkMembers(world: World, ids: Json, domain: string) {
  if (!Array.isArray(ids) || !ids.length) throw refuse(400, '请选择人员');
  if (ids.some((id) => world.member(id)?.domain !== domain)) throw refuse(400, '只能选择本校人员');
}

/**
 * Keeps one object for each id: at the place of the first, but with the content of the last. The
 * ids a, b, a give the second a, then b.
 */
const unique = <T extends { id: string }>(list: T[]) => [...new Map(list.map((each) => [each.id, each])).values()];

/** Returns the areas and the indicators that some groups check. */
export const groupsToJson = (patrolType: PatrolType, groups: readonly Group[]) => ({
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
/**
 * Searches by the id of the child, but returns the names of both levels. An id that is in no
 * indicator throws.
 */
export function pointOf(id: string) {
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
}

/** Adds the routes for plans. Returns a function that releases a plan and returns its tasks. */
export function patrolPlans(service: Service<Call>, world: World, tasks: PatrolTasks) {
  // Only grows, because the next id comes from its length: after three plans comes `plan-4`.
  // Removing an entry would give an id out twice.
  const plans: Plan[] = [];

  const release = (body: Release, by: Member, createTime = Date.now()) => {
    const { name, type, patrolType, startDate, groups = [] } = body;
    if (!name || !startDate || !groups.length || !CYCLES.includes(type)) throw refuse(400, '请把信息填写完整');
    for (const { memberIds, areas, securityIds, devices } of groups) {
      checkMembers(world, memberIds, by.domain);
      // Only the list that belongs to the `patrolType` counts: a SECURITY plan with `areas` but
      // without `securityIds` is refused. An unknown type finds no list and is refused as well.
      const content = { AREA: areas, SECURITY: securityIds, DEVICE: devices }[patrolType];
      if (!content?.length) throw refuse(400, '请选择检查内容');
      // Devices count by the area they are in, so both lists must stay within the school of the
      // releasing member.
      const places = [...(areas ?? []).map(({ id }) => id), ...(devices ?? []).map(({ areaId }) => areaId)];
      if (places.some((id) => world.area(id)?.domain !== by.domain)) throw refuse(400, '只能选择本校区域');
    }
    // `body` is spread first, so that an `id`, `domain` or `createBy` in the request can't replace
    // the values set here.
    const plan: Plan = { ...body, id: `plan-${plans.length + 1}`, domain: by.domain, createBy: by.id, createTime };
    plans.push(plan);
    return tasks.create(plan);
  };

  service.post('/v1/patrolOverview/createOverview', ({ member, body }) => {
    if (!world.hasPermission(member, 'patrol:create')) throw refuse(1104, '您没有对应操作权限');
    const { type, patrolType } = body as Release;
    requireFields(body, 'endDate', 'timeStr', 'patrolCount', 'groups.name');
    // A WEEK plan for devices needs `autoComplete` and the four device fields. An unknown `type`
    // or `patrolType` adds nothing here, but `release` refuses it.
    requireFields(body, ...(CYCLE_FIELDS[type] ?? []), ...(CONTENT_FIELDS[patrolType] ?? []));
    release(body, member);
  });
  service.post('/v1/patrolOverview/search', ({ school, body }) => {
    const rows = plans
      .filter(({ domain }) => domain === school.id)
      .map((plan) => {
        const { id, name, type, patrolType, startDate, endDate, createBy, createTime, groups } = plan;
        // Counted for each request, since tasks begin and are finished without a change to the
        // plan.
        const { NEW, CHECKED } = tasks.countOf(plan);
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
    // The query is spread last, so a `sort` from the app replaces the default, newest first.
    return search(rows, { sort: 'createTime DESC', ...withCapitalCycles(body) });
  });

  // the choices for a new plan
  service.post('/v1/patrol/security/tree', () =>
    INDICATORS.map(({ children, ...point }) => ({
      ...point,
      children: children.map(({ id, label }) => ({ id, label })),
    })),
  );
  service.post('/v1/patrol/holiday', ({ body }) => {
    requireFields(body, 'startDate', 'endDate');
    const days = [];
    // Includes both ends: 1 May to 3 May visits three days. Stepping from midnight to midnight
    // stays right on days that don't have 24 hours.
    for (let day = midnight(body.startDate); day <= body.endDate; day = midnight(day, 1)) {
      if (isHoliday(day)) days.push({ day });
    }
    return days;
  });

  return release;
}
