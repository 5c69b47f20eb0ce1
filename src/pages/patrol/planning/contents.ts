import type { TreeNode } from '../../../components/lists/tree.component';
import type { Reply } from '../../../core/requests/api.service';
import { groupBy } from '../../../core/texts/group-by';
import { withNumbers } from '../../../core/texts/numbers';
import { NAMELESS } from '../../../core/texts/texts';
import type { PatrolKind } from '../patrol';
import type { DeviceAreaCount, Indicator, PlanningService } from './planning.service';
import type { Content, ReleaseGroup } from './release';

export interface ContentNode extends TreeNode {
  data: Content['data'] & { keyAreaType?: string };
  children: ContentNode[];
  /** Whether the node only groups its children and can't be patrolled itself. */
  heading?: true;
  /** For a kind of device: its contents, one for each area. */
  entries?: Content[];
}

export interface DeviceFilter {
  areaId: string;
  type: string;
}

/** The differences between the content pickers. */
export interface ContentKind {
  title: string;
  all: string;
  /** As in "已选择3个巡查区域". */
  unit: string;
  /** The `type` of `UserSelectPage`: who can be chosen. */
  role: number;
  /** The filters: name and importance, or area and type of device. */
  narrowedBy?: 'name' | 'device';
  load(service: PlanningService, filter: DeviceFilter, groups: readonly ReleaseGroup[]): Promise<Reply<ContentNode[]>>;
}

async function loadNodes<T>(
  request: Promise<Reply<T>>,
  toNodes: (data: T) => ContentNode[],
): Promise<Reply<ContentNode[]>> {
  const reply = await request;
  return reply.ok ? { ...reply, data: toNodes(reply.data) } : reply;
}

export const CONTENTS: Record<PatrolKind, ContentKind> = {
  AREA: {
    title: '选择区域',
    all: '全部区域',
    unit: '个巡查区域',
    role: 0,
    narrowedBy: 'name',
    load: (service) => service.areas(),
  },
  SECURITY: {
    title: '安全稳定风险评估项',
    all: '全部评估项',
    unit: '个二级指标',
    role: 9,
    load: (service) => loadNodes(service.indicators(), (indicators) => indicators.map(indicatorNode)),
  },
  DEVICE: {
    title: '选择设备设施',
    all: '全部设备',
    unit: '类设备',
    role: 10,
    narrowedBy: 'device',
    load: (service, { areaId, type }, groups) =>
      loadNodes(service.devices(areaId, type), (counts) => deviceNodes(withNumbers(counts, ['totalNum']), groups)),
  },
};

function indicatorNode({ id, label, children }: Indicator): ContentNode {
  const name = label || NAMELESS;
  const below = (children ?? []).map((child) => ({
    id: child.id,
    data: { name: child.label || NAMELESS, parentName: name },
    children: [],
  }));
  return { id, data: { name }, heading: true, children: below };
}

/** Returns a node for each kind of device. Leaves out areas where a group already patrols it. */
function deviceNodes(counts: readonly DeviceAreaCount[], groups: readonly ReleaseGroup[]): ContentNode[] {
  const taken = new Set(groups.flatMap(({ areaList }) => areaList.map(({ id, deviceId }) => `${deviceId} ${id}`)));
  const available = counts.filter(({ area, areaId, deviceId }) => area && !taken.has(`${deviceId} ${areaId}`));
  return [...groupBy(available, ({ deviceId }) => deviceId)].map(([id, places]) => {
    const deviceName = places[0]?.device?.name || NAMELESS;
    const total = places.reduce((sum, { totalNum }) => sum + (totalNum ?? 0), 0);
    const entries = places.map(({ areaId, area, totalNum }): Content => {
      const name = area?.name || NAMELESS;
      const groupName = `${name}-${deviceName}( ${totalNum ?? 0} )`;
      return { id: areaId, deviceId: id, deviceName, data: { name, groupName } };
    });
    return { id, data: { name: `${deviceName}( ${total} )` }, children: [], entries };
  });
}
