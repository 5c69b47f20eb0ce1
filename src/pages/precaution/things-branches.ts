import type { Line } from '../../components/records/lines.component';
import type { PageName } from '../../core/navigation/nav.service';
import { formatTime, type Time } from '../../core/texts/days';
import type { Counts } from './things';

/** A column for one of the counts. Its colour only applies to counts above 0. */
export interface Column {
  key: keyof Counts;
  label: string;
  colour?: 'blue' | 'red' | 'orange';
  /** Part of page names, as in `Precaution…ProblemPage`. */
  page?: 'Device' | 'Problem' | 'Scrap';
  /** The title of `ItemsPage`. */
  title?: string;
}

const TOTAL: Column = { key: 'total', label: '配备数量' };
const USED: Column = { key: 'used', label: '使用中', colour: 'blue', page: 'Device', title: '设备信息' };
const FAULTY: Column = { key: 'faulty', label: '故障', colour: 'red', page: 'Problem', title: '故障信息' };
const EXPIRED: Column = { key: 'expired', label: '过期', colour: 'orange', page: 'Scrap', title: '过期信息' };
const RATE: Column = { key: 'rate', label: '故障率', colour: 'orange' };

const CONDITIONS = { used: USED, faulty: FAULTY, expired: EXPIRED };
export const conditionOf = (name: keyof typeof CONDITIONS): Column => CONDITIONS[name];

/** A group of equipment, or a technical system. */
export interface System {
  id: string;
  name: string;
  counts?: Counts;
}

/** An item as the service sends it. Equipment has its name and model in `device`, other items in `name` and `type`. */
export interface ItemReply {
  code?: string;
  device?: { name?: string; model?: string; manager?: string; mobile?: string };
  configTime?: Time;
  expiredTime?: Time;
  name?: string;
  type?: string;
  area?: { name?: string };
  /** Technical items with a state are shown without details. */
  state?: unknown;
  time?: Time;
  createTime?: Time;
}

/** The URL of a request about the system or device with this id. */
type Path = (id: string) => string;

/** The differences between equipment and technical systems. */
export interface Branch {
  /** Part of page names, as in `PrecautionEquipment…Page`. */
  page: 'Equipment' | 'Techniques';
  title: string;
  /** Only set if all schools have the same systems. Otherwise, the service lists them. */
  systems?: readonly System[];
  counts: Path;
  places: Path;
  /** Requests the places of one kind of device. Only set if the reply to `places` lacks some counts. */
  device?: Path;
  /** Returns a URL to which the caller must append the place's id. */
  items(device: string, condition: Column): string;
  columns: {
    /** On the card of a system. */
    card: readonly Column[];
    /** The totals above the table of devices. */
    summary: readonly Column[];
    /** In the table of devices. */
    devices: readonly Column[];
    /** In the tables of places, one for each kind of device. */
    places: readonly Column[];
    /** On the page of one kind of device. */
    device: readonly Column[];
  };
  /** The titles of `PlacesPage`, by condition. */
  lists: Partial<Record<keyof Counts, string>>;
  linesOf(item: ItemReply, condition: Column, place: string): Line[];
}

const day = (time: Time) => (time ? formatTime(time, 'yyyy-MM-dd') : '');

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
    items: (id, { key }) => `/v2/material/findDeviceItemDetail/${id}?state=${STATES[key]}&areaId=`,
    columns: {
      card: [TOTAL, USED, FAULTY, EXPIRED],
      summary: [TOTAL, USED, FAULTY, EXPIRED],
      devices: [USED, FAULTY, EXPIRED],
      // No colour, so that faulty and expired items stand out.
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
      // `app-lines` leaves out lines without a value, so empty ones get a space.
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

export function pageName<Name extends string>({ page }: Branch, name: Name) {
  return `Precaution${page}${name}Page` as Extract<PageName, `Precaution${Branch['page']}${Name}Page`>;
}
