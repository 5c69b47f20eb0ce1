import type { Draft } from '../../components/fields/draft';
import type { Field, RecordData, areas, device } from '../../components/fields/field';
import type { Line } from '../../components/lines.component';
import type { PersonToCall, Step } from '../../components/steps.component';
import type { SearchFilter } from '../../core/requests/api.service';
import { holds } from '../../core/requests/once';
import type { ApiKey } from '../../core/setting.service';

/** A step of a record's way: who takes it fills in its fields. */
export interface Stage {
  /** Also the last part of the address that takes it. */
  name: 'create' | 'dispatch' | 'process' | 'accept';
  title: string;
  /** In the bar of stages, if not called as usual. */
  short?: string;
  /** The key under which a record lists whose step it is; without it, all take it who hold the right to. */
  by?: 'handler' | 'acceptor';
  fields: readonly Field[];
  /** What must be right before it is sent, the most important first; without it all fields, from top to bottom. */
  checked?: readonly Field[];
  /** The key under which the record keeps the moment of this step. */
  time?: string;
  /** Whose clock tells it, if not the phone's. */
  clock?: 'service';
  /** What is always sent with it. */
  also?: RecordData;
}

/** What the stages are called where there is little room. */
export const STAGES: Record<Stage['name'], string> = {
  create: '上报',
  dispatch: '分派',
  process: '处理',
  accept: '验收',
};

/** What was done in a step of a record's history, by the state or the result that it led to. */
export const DONE: Record<string, string> = {
  CREATED: '上报信息',
  ASSIGNED: '已分派',
  PROCESSING: '持续处理中',
  PROCESSED: '已处理',
  RESOLVED: '已处理',
  COMPLETED: '已验收',
  CANCELED: '撤销',
  RETURN: '退回',
};

/** A tab of a list: the records in these states, or in any. */
export interface Tab {
  label: string;
  states: readonly string[];
  /** Of the user's own records, only those that name the user there. */
  mine?: Pick<SearchFilter, 'name' | 'op'>;
}

/** The records of the current school: the user's own, or all of them. */
export interface RecordList {
  label?: string;
  mine: boolean;
  path: '/search' | '/search/mine' | '/searchAboutMe';
  tabs: readonly Tab[];
  /** What a row says of its record's state, if not the usual word. */
  state?: (record: RecordData) => string;
  /** What a row opens, if not the page for those who work on the record. */
  detail?: 'DisputeDetailMinePage';
}

/** A kind of record that a school reports and works off in stages: all that tells one kind from another. */
export interface RecordKind {
  /** Its id in the catalogue, in pushes and for the to-do counters. */
  id: 'danger' | 'equipment' | 'dispute';
  /** What its pages begin with. */
  page: 'Danger' | 'Repair' | 'Dispute';
  service: ApiKey;
  path: string;
  /** After `path`: the steps of the record ":id". */
  history: string;
  /** The likes of comments, which some services keep for all kinds together. */
  commentLikes: string;
  /** The rights to it are "right:create", "right:dispatch" … */
  right: string;
  /** Its word among the report kinds that an area's code accepts. */
  areaCode: string;
  /** It is about devices: their codes are scanned too, and the list can be searched for one. */
  devices?: true;
  filter: 'danger' | 'repair' | 'dispute';
  texts: Record<'app' | 'report' | 'detail' | 'todo' | 'done', string> & {
    /** In place of a form, for who may not fill it in; without it the persons are named whose turn it is. */
    waiting?: string;
  };
  /** All stages can be taken at once: what these pages begin with, and what the report is called there. */
  quick?: { page: 'Danger' | 'Repair'; report: string };
  /** Who holds one of these rights sees the school's records and their history; without them, everybody does. */
  oversight?: readonly string[];
  lists: readonly [mine: RecordList, school: RecordList];
  /** What waits for the user. */
  todo: readonly Tab[];
  /** Who reported can take it back only as long as nobody has read it; for whom it waits, until it is dispatched. */
  untilRead?: true;
  /** Quiet time after the last tap on "提交", in milliseconds. */
  patience: number;
  /** What it is about: the field that also tells where. */
  subject: ReturnType<typeof areas | typeof device>;
  stages: readonly [report: Stage, ...Stage[]];
  /** What a report says besides who made it. */
  lines: (record: RecordData) => Line[];
}

/** What is sent when some stages are taken at once. */
export function bodyOf(stages: readonly Stage[], draft: Draft): RecordData {
  const now = new Date().toISOString();
  return Object.assign(
    {},
    ...stages.map(({ also, time, clock, fields }) => ({
      ...also,
      ...(time && !clock && { [time]: now }),
      ...draft.body(fields),
    })),
  );
}

/** Whether a record is as these stages leave it, with what was entered there. */
export function isLeftSo(now: RecordData, before: RecordData, stages: readonly Stage[], entered: RecordData): boolean {
  // Who only assists is named in a record, but not by id.
  const told = stages.flatMap(({ fields }) => fields).filter((field) => field.control !== 'persons' || field.missing);
  const keys = told.map(({ key }) => key);
  // Work that goes on may leave a record in its state.
  const wentOn = now['state'] === entered['processState'] && now['updateTime'] !== before['updateTime'];
  const hasMoved = now['state'] !== before['state'] || wentOn;
  return hasMoved && holds(now, entered, keys);
}

const WAITS: Record<string, number> = {
  CANCELED: 0,
  CREATED: 1,
  ASSIGNED: 2,
  PROCESSING: 2,
  PROCESSED: 3,
  RESOLVED: 3,
};

/** Which stage a record waits for, counted from its report; past the last one it is finished. */
export function stageOf({ stages }: RecordKind, { state }: RecordData): number {
  if (state === 'COMPLETED') return stages.length;
  // Where nobody accepts what was done, it stays with its handlers.
  return Math.min(WAITS[state] ?? 1, stages.length - 1);
}

/** What a record tells beside the form that it waits for: the last steps, however it came there. */
export function lastStages(kind: RecordKind, record: RecordData): Stage[] {
  const waits = stageOf(kind, record);
  if (!waits) return [];
  // A handler or an acceptor may have sent it back: their words stand in the stages ahead. Then the dispatch, which is
  // to be made anew, has nothing more to tell.
  const around = kind.stages.slice(waits - 1 || 2, waits + 2);
  return around.filter(({ fields: [first] }) => first?.textOf(record)).slice(-2);
}

/** What was reported, and how to reach who did. */
export function reportLines(kind: RecordKind, record: RecordData): Line[] {
  return [['上报人联系方式', record['contactPhone'] || '未填写联系方式'], ...kind.lines(record)];
}

/** What was entered at a stage, in words; in brief without the money. */
export function stageLines({ fields }: Stage, record: RecordData, brief = false): Line[] {
  const told = fields.filter(({ control }) => control !== 'media' && !(brief && control === 'money'));
  return told.map((field) => [field.label, field.textOf(record)]);
}

/** What was done at a stage, and who can be called about it. */
export function stepOf(stage: Stage, record: RecordData): Step {
  const { title, time = '', fields } = stage;
  const people = fields.flatMap((field) => ('calls' in field && field.calls && record[field.names]) || []);
  return {
    title,
    time: record[time],
    lines: stageLines(stage, record),
    media: fields.find(({ control }) => control === 'media')?.textOf(record),
    people: people.map(({ name, mobile }): PersonToCall => ({ name, phone: mobile })),
  };
}
