import type { Draft } from '../../components/fields/draft';
import type { Field, Told, areas, device } from '../../components/fields/field';
import type { Line } from '../../components/lines.component';
import type { ApiKey } from '../../core/setting.service';

/** A step of a record's way: who takes it fills in its fields. */
export interface Stage {
  /** Also the last part of the address that takes it. */
  name: 'create' | 'dispatch' | 'process' | 'accept';
  title: string;
  /** The key under which a record lists whose step it is; without it, all take it who hold the right to. */
  by?: 'handler' | 'acceptor';
  fields: readonly Field[];
  /** The key under which the record keeps the moment of this step. */
  time?: string;
  /** What is always sent with it. */
  also?: Told;
}

/** What the stages are called where there is little room. */
export const STAGES: Record<Stage['name'], string> = {
  create: '上报',
  dispatch: '分派',
  process: '处理',
  accept: '验收',
};

/** A kind of record that a school reports and works off in stages: all that tells one kind from another. */
export interface RecordKind {
  /** Its id in the catalogue, in pushes and for the to-do counters. */
  id: 'danger' | 'equipment';
  /** What its pages begin with. */
  page: 'Danger' | 'Repair';
  service: ApiKey;
  path: string;
  /** The rights to it are "right:create", "right:dispatch" … */
  right: string;
  /** Its word among the report kinds that an area's code accepts. */
  areaCode: string;
  /** It is about devices: their codes are scanned too, and the list can be searched for one. */
  devices?: true;
  filter: 'danger' | 'repair';
  texts: Record<'app' | 'report' | 'quickReport' | 'detail' | 'todo' | 'mine' | 'school', string>;
  /** Quiet time after the last tap on "提交", in milliseconds. */
  patience: number;
  /** What it is about: the field that also tells where. */
  subject: ReturnType<typeof areas | typeof device>;
  stages: readonly [report: Stage, ...Stage[]];
  /** What a report says besides who made it. */
  lines: (record: Told) => Line[];
}

/** What is sent when some stages are taken at once. */
export function bodyOf(stages: readonly Stage[], draft: Draft): Told {
  const now = new Date().toISOString();
  return Object.assign(
    {},
    ...stages.map(({ also, time, fields }) => ({ ...also, ...(time && { [time]: now }), ...draft.body(fields) })),
  );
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
export function stageOf({ stages }: RecordKind, { state }: Told): number {
  return state === 'COMPLETED' ? stages.length : (WAITS[state] ?? 1);
}

/** What a record tells beside the form that it waits for: the last steps, however it came there. */
export function lastStages(kind: RecordKind, record: Told): Stage[] {
  const waits = stageOf(kind, record);
  if (!waits) return [];
  // A handler or an acceptor may have sent it back: their words stand in the stages ahead. Then the dispatch, which is
  // to be made anew, has nothing more to tell.
  const around = kind.stages.slice(waits - 1 || 2, waits + 2);
  return around.filter(({ fields: [first] }) => first?.tell(record)).slice(-2);
}

/** What was reported, and how to reach who did. */
export function reportLines(kind: RecordKind, record: Told): Line[] {
  return [['上报人联系方式', record['contactPhone'] || '未填写联系方式'], ...kind.lines(record)];
}

/** What was entered at a stage, in words; in brief without the money. */
export function stageLines({ fields }: Stage, record: Told, brief = false): Line[] {
  const told = fields.filter(({ control }) => control !== 'media' && !(brief && control === 'money'));
  return told.map((field) => [field.label, field.tell(record)]);
}
