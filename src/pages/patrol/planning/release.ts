/*
 * Describes a plan to release and turns it into the body of the request. `missingEntry` should
 * find nothing before `releaseBody` runs, because the body takes its start and end from the dates
 * without checking that there are any. `groupText` names the contents both for display and in the
 * body, and `contentOf` picks the fields that fit the kind.
 */
import { groupBy } from '../../../core/texts/group-by';
import type { PatrolCycle, PatrolKind } from '../patrol';
import { countPatrols, timeStr, type Schedule } from './schedule';

/** What a group patrols: an area, an indicator, or a kind of device in an area (`id` is then the area's). */
export interface Content {
  id: string;
  data: { name: string; parentName?: string; groupName?: string };
  deviceId?: string;
  deviceName?: string;
}

/** Contents of a plan, and the members who patrol them. */
export interface ReleaseGroup {
  /** Not sent to the service. */
  id: string;
  areaList: Content[];
  userList: { id: string; name: string }[];
}

export interface Release extends Schedule {
  type: PatrolCycle;
  patrolType: PatrolKind | '';
  name: string;
  groups: ReleaseGroup[];
  remark?: string;
}

/** Lists indicators as "first level(second level)". */
export function groupText(kind: PatrolKind | '', contents: readonly Content[]): string {
  // A group name takes precedence over the content's own name.
  if (kind !== 'SECURITY') return contents.map(({ data }) => data.groupName ?? data.name).join('、');
  // The inner call passes an empty kind, so the names in the brackets are listed plainly instead
  // of being grouped again.
  const groups = groupBy(contents, ({ data }) => data.parentName);
  return [...groups].map(([parent, inside]) => `${parent}(${groupText('', inside)})`).join('、');
}

/**
 * Reports just the first gap, in the order of the checks, and undefined once the form is complete.
 */
export function missingEntry({ patrolType, name, groups, dates }: Release): string | undefined {
  if (!patrolType) return '请选择巡查类型';
  if (!name) return '请输入任务名称';
  if (!groups.length) return '请选择检查内容及人员';
  if (groups.some(({ userList }) => !userList.length)) return '请选择人员';
  return dates.length ? undefined : '请选择巡查日期';
}

/**
 * Relies on ascending dates: the first becomes the start and the last the end. `autoComplete` and
 * `dateList` are left out entirely for cycles that don't use them.
 */
export function releaseBody(release: Release) {
  const { type, name, patrolType, dates, groups, remark, autoComplete } = release;
  return {
    type,
    name,
    patrolType,
    startDate: dates[0],
    endDate: dates.at(-1),
    groups: groups.map(({ areaList, userList }) => ({
      name: groupText(patrolType, areaList),
      memberIds: userList.map(({ id }) => id),
      ...contentOf(patrolType, areaList),
    })),
    timeStr: timeStr(type, release),
    patrolCount: countPatrols(type, dates),
    remark,
    ...((type === 'DAY' || type === 'WEEK') && { autoComplete }),
    ...((type === 'DAY' || type === 'MONTH') && { dateList: dates }),
  };
}

function contentOf(kind: PatrolKind | '', contents: readonly Content[]) {
  if (kind === 'SECURITY') return { securityIds: contents.map(({ id }) => id) };
  if (kind === 'AREA') return { areas: contents.map(({ id, data }) => ({ id, name: data.name })) };
  // Reached for any kind other than SECURITY and AREA. Here `id` and `data.name` belong to the
  // area, while the device has its own two fields.
  const devices = contents.map(({ id, data, deviceId, deviceName }) => {
    return { name: deviceName, deviceId, groupName: data.groupName, areaName: data.name, areaId: id };
  });
  return { devices };
}
