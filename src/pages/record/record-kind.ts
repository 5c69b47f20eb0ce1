import type { Draft } from '../../components/fields/draft';
import type { Field, RecordData, areas, device } from '../../components/fields/field';
import type { Line } from '../../components/records/lines.component';
import type { PersonToCall, Step } from '../../components/records/steps.component';
import type { SearchFilter } from '../../core/requests/api.service';
import { hasSameValues } from '../../core/requests/once';
import type { ApiKey } from '../../core/setting.service';

/** A stage of a record, such as the dispatch, with its form. */
export interface Stage {
  /** Also the end of the request's path, as in "/dispatch". */
  name: 'create' | 'dispatch' | 'process' | 'accept';
  title: string;
  /** The label in the stage bar. Default: from `STAGE_LABELS`. */
  label?: string;
  /** The record's field that lists who can submit the form of an existing record. Default: all dispatchers. */
  submitters?: 'handler' | 'acceptor';
  fields: readonly Field[];
  /** The order in which a new report is checked. Default: `fields`. */
  validationOrder?: readonly Field[];
  /** The record's field for the time of submission. */
  time?: string;
  /** Who sets `time`. Default: the phone. */
  timeSetBy?: 'service';
  /** Fixed values that the request also contains. */
  fixedValues?: RecordData;
}

export const STAGE_LABELS: Record<Stage['name'], string> = {
  create: '上报',
  dispatch: '分派',
  process: '处理',
  accept: '验收',
};

/** The titles of the steps in a history, by state or result. */
export const STEP_TITLES: Record<string, string> = {
  CREATED: '上报信息',
  ASSIGNED: '已分派',
  PROCESSING: '持续处理中',
  PROCESSED: '已处理',
  RESOLVED: '已处理',
  COMPLETED: '已验收',
  CANCELED: '撤销',
  RETURN: '退回',
};

export interface Tab {
  label: string;
  /** The states of the tab's records. Empty for all records. */
  states: readonly string[];
  /** The user's own list also filters by this, with the user's member id as the value. */
  ownFilter?: Pick<SearchFilter, 'name' | 'op'>;
}

/** The records in a list: all of the selected school, or only the user's (`mine`). */
export interface RecordScope {
  label?: string;
  mine: boolean;
  path: '/search' | '/search/mine' | '/searchAboutMe';
  tabs: readonly Tab[];
  /** Default: the label from the `state` pipe. */
  stateLabel?: (record: RecordData) => string;
  /** The page that a row opens. Default: the detail page of the kind. */
  detail?: 'DisputeDetailMinePage';
}

/** The settings of one kind of record. The kinds share most of their pages. */
export interface RecordKind {
  /** The kind's app id in `FEATURES`. */
  id: 'danger' | 'equipment' | 'dispute';
  pagePrefix: 'Danger' | 'Repair' | 'Dispute';
  service: ApiKey;
  path: string;
  /** Relative to `path`. */
  historyPath: string;
  /** Not relative to `path`. */
  commentLikesPath: string;
  /** The prefix of the kind's rights, such as "danger" in "danger:create". */
  rightPrefix: string;
  /** The kind's name in `SchoolArea.codeSupport`. */
  scanKind: string;
  /** Whether reports are about devices. Users can then scan a device, and filter lists by device. */
  isAboutDevices?: true;
  filter: 'danger' | 'repair' | 'dispute';
  texts: Record<'app' | 'report' | 'detail' | 'todo' | 'done', string> & {
    /** The text for users who can't submit the form. Default: a text with the handlers' or acceptors' names. */
    waiting?: string;
  };
  /** Set if one form can contain all remaining stages of a record. `report` is the form's heading for new reports. */
  quick?: { pagePrefix: 'Danger' | 'Repair'; report: string };
  /** Users with any of these rights see the history and all records. Default: everyone does. */
  oversight?: readonly string[];
  scopes: readonly [mine: RecordScope, school: RecordScope];
  todoTabs: readonly Tab[];
  /** Whether reporters can cancel only reports that no dispatcher has read. */
  cancelUntilRead?: true;
  /** How many milliseconds the submit button waits for further taps. */
  debounceTime: number;
  /** The field for a report's area or device. */
  subject: ReturnType<typeof areas | typeof device>;
  stages: readonly [report: Stage, ...Stage[]];
  /** Returns the content of a report as labelled lines. */
  lines: (record: RecordData) => Line[];
}

export function bodyOf(stages: readonly Stage[], draft: Draft): RecordData {
  const now = new Date().toISOString();
  return Object.assign(
    {},
    ...stages.map(({ fixedValues, time, timeSetBy, fields }) => ({
      ...fixedValues,
      ...(time && !timeSetBy && { [time]: now }),
      ...draft.body(fields),
    })),
  );
}

/** Whether somebody has taken a step since the record was `seen`. */
export function hasNewStep({ stages }: RecordKind, now: RecordData, seen: RecordData): boolean {
  const fields = stages.flatMap(({ time = '', fields }) => [time, ...fields.map(({ key }) => key)]);
  return !hasSameValues(now, seen, ['state', ...fields]);
}

/** Whether a request with a lost reply has taken effect: `now` differs from `before` and has the entered values. */
export function wasHandled(
  now: RecordData,
  before: RecordData,
  stages: readonly Stage[],
  entered: RecordData,
): boolean {
  // Ignores optional persons, because services can omit their ids.
  const sent = stages.flatMap(({ fields }) => fields).filter((field) => field.control !== 'persons' || field.missing);
  const keys = sent.map(({ key }) => key);
  // Handlers can submit "PROCESSING" several times. The state then stays the same, but the update time changes.
  const isContinued = now['state'] === entered['processState'] && now['updateTime'] !== before['updateTime'];
  const hasChanged = now['state'] !== before['state'] || isContinued;
  return hasChanged && hasSameValues(now, entered, keys);
}

const STAGE_OF_STATE: Record<string, number> = {
  CANCELED: 0,
  CREATED: 1,
  ASSIGNED: 2,
  PROCESSING: 2,
  PROCESSED: 3,
  RESOLVED: 3,
};

/** Returns the index of the next stage: 0 if cancelled, `stages.length` if completed. */
export function stageOf({ stages }: RecordKind, { state }: RecordData): number {
  if (state === 'COMPLETED') return stages.length;
  // Disputes have no acceptance stage.
  return Math.min(STAGE_OF_STATE[state] ?? 1, stages.length - 1);
}

/** Returns up to two stages with entered data to show above the next form. */
export function lastStages(kind: RecordKind, record: RecordData): Stage[] {
  const next = stageOf(kind, record);
  if (!next) return [];
  // The candidates are the stages before and after `next`, and `next` itself. If a record was sent back, the stage
  // after `next` contains the reason. Before the dispatch (`next` is 1), only the stage after `next` is a candidate.
  const candidates = kind.stages.slice(next - 1 || 2, next + 2);
  return candidates.filter(({ fields: [first] }) => first?.textOf(record)).slice(-2);
}

export function reportLines(kind: RecordKind, record: RecordData): Line[] {
  return [['上报人联系方式', record['contactPhone'] || '未填写联系方式'], ...kind.lines(record)];
}

export function stageLines({ fields }: Stage, record: RecordData, withoutMoney = false): Line[] {
  const shownFields = fields.filter(({ control }) => control !== 'media' && !(withoutMoney && control === 'money'));
  return shownFields.map((field) => [field.label, field.textOf(record)]);
}

/** Converts the data entered in a stage for `app-steps`. */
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
