import type { Line } from '../../components/lines.component';
import type { PageName } from '../../core/navigation/nav.service';
import { dayOf, type Time } from '../../core/texts/days';
import type { Counts } from './things';

/** A count as the pages name it; above 0 it has a colour. */
export interface Column {
  of: keyof Counts;
  label: string;
  colour?: 'blue' | 'red' | 'orange';
  /** Stands in the names of the pages about things in this condition. */
  page?: 'Device' | 'Problem' | 'Scrap';
  /** What the page with the things themselves is called. */
  title?: string;
}

const TOTAL: Column = { of: 'total', label: '配备数量' };
const USED: Column = { of: 'used', label: '使用中', colour: 'blue', page: 'Device', title: '设备信息' };
const FAULTY: Column = { of: 'faulty', label: '故障', colour: 'red', page: 'Problem', title: '故障信息' };
const EXPIRED: Column = { of: 'expired', label: '过期', colour: 'orange', page: 'Scrap', title: '过期信息' };
const RATE: Column = { of: 'rate', label: '故障率', colour: 'orange' };

const CONDITIONS = { used: USED, faulty: FAULTY, expired: EXPIRED };
export const conditionOf = (name: keyof typeof CONDITIONS): Column => CONDITIONS[name];

/** A group of equipment, or a technical system. */
export interface System {
  id: string;
  name: string;
  counts?: Counts;
}

/** A thing as its service tells of it; equipment does so mostly through its `device`. */
export interface ItemReply {
  code?: string;
  device?: { name?: string; model?: string; manager?: string; mobile?: string };
  configTime?: Time;
  expiredTime?: Time;
  name?: string;
  type?: string;
  area?: { name?: string };
  /** A technical thing that has one shows nothing but its name. */
  state?: unknown;
  time?: Time;
  createTime?: Time;
}

/** The address of a request about one system or device. */
type Path = (id: string) => string;

/** What one of the two branches has of its own. */
export interface Branch {
  /** Stands in the names of its pages. */
  page: 'Equipment' | 'Techniques';
  title: string;
  /** The same for every school; without them the service tells them. */
  systems?: readonly System[];
  counts: Path;
  places: Path;
  /** For a device of whose places there is more to tell than its list does. */
  device?: Path;
  /** The place's id comes last. */
  items(device: string, condition: Column): string;
  /** What is counted: on a system's card, above its devices, of each device, at each place, and there in detail. */
  columns: Record<'card' | 'summary' | 'devices' | 'places' | 'device', readonly Column[]>;
  /** What the lists of all that is faulty, or expired, are called. */
  lists: Partial<Record<keyof Counts, string>>;
  linesOf(item: ItemReply, condition: Column, place: string): Line[];
}

const day = (time: Time) => (time ? dayOf(time, 'yyyy-MM-dd') : '');

const STATES: Partial<Record<keyof Counts, string>> = {
  used: 'USING,OVERDUE',
  faulty: 'REPAIRING',
  expired: 'EXPIRED',
};

const BRANCHES = {
  equipment: {
    page: 'Equipment',
    title: '物防配备',
    systems: [
      { id: 'FIRE', name: '消防器材配备' },
      { id: 'SECURITY', name: '安保器材配备' },
    ],
    counts: (id) => `/v2/material/staticsDeviceStateNum?type=${id}`,
    places: (id) => `/v2/material/staticsDeviceAreaStateNum?type=${id}`,
    items: (id, { of }) => `/v2/material/findDeviceItemDetail/${id}?state=${STATES[of]}&areaId=`,
    columns: {
      card: [TOTAL, USED, FAULTY, EXPIRED],
      summary: [TOTAL, USED, FAULTY, EXPIRED],
      devices: [USED, FAULTY, EXPIRED],
      // In a long list only trouble has a colour.
      places: [{ ...USED, colour: undefined }, FAULTY, EXPIRED],
      device: [USED, FAULTY, EXPIRED],
    },
    lists: { faulty: '故障列表', expired: '过期列表' },
    linesOf: ({ code, device, configTime, expiredTime }, condition, place) => [
      ['设备编号', code],
      ['规格型号', device?.model],
      ['存放位置', place],
      ['配置时间', day(configTime)],
      ['有效期至', day(expiredTime) || '无', condition === EXPIRED ? 'orange' : undefined],
    ],
  },
  technical: {
    page: 'Techniques',
    title: '技防配备',
    counts: (id) => `/v2/technical/getSystemCount/${id}`,
    places: (id) => `/v2/technical/getSingleSystemList/${id}`,
    device: (id) => `/v2/technical/findTechnicalInfo/${id}`,
    items: (id, condition) =>
      `/v2/technical/${condition === FAULTY ? 'findFaultInfoById' : 'getNormalInfo'}/${id}?areaId=`,
    columns: {
      card: [TOTAL, FAULTY],
      summary: [TOTAL, FAULTY, RATE],
      devices: [{ ...TOTAL, label: '总数' }, FAULTY],
      places: [{ ...TOTAL, label: '数量' }, FAULTY],
      device: [USED, FAULTY],
    },
    lists: { faulty: '故障详情' },
    linesOf: ({ state, code, type, area, time, createTime }, condition) => {
      if (state) return [];
      // Lines that nobody has filled in stay there, blank.
      return [
        ['设备编号', code || ' '],
        ['规格型号', type || ' '],
        ['存放位置', area?.name || '-'],
        ['配置时间', day(condition === FAULTY ? createTime : time) || ' '],
      ];
    },
  },
} satisfies Record<string, Branch>;

export const branchOf = (name: keyof typeof BRANCHES): Branch => BRANCHES[name];

/** The branch's page that has this in its name. */
export function pageOf<Name extends string>({ page }: Branch, name: Name) {
  return `Precaution${page}${name}Page` as Extract<PageName, `Precaution${Branch['page']}${Name}Page`>;
}
