import type { Draft } from '../../components/fields/draft';
import type { Field, RecordData, areas, device } from '../../components/fields/field';
import type { Line } from '../../components/lines.component';
import type { PersonToCall, Step } from '../../components/steps.component';
import type { SearchFilter } from '../../core/requests/api.service';
import { hasSameValues } from '../../core/requests/once';
import type { ApiKey } from '../../core/setting.service';

/** A stage in the handling of a record, such as its dispatch, with the fields of its form. */
export interface Stage {
  /** The last path segment of the request that submits only this stage. */
  name: 'create' | 'dispatch' | 'process' | 'accept';
  title: string;
  /** The label in the stage bar, if it differs from the one in `STAGE_LABELS`. */
  label?: string;
  /** The record's field with the ids of the members who can submit the form. Default: all members who can dispatch. */
  submitters?: 'handler' | 'acceptor';
  fields: readonly Field[];
  /** The fields in the order in which a new report is checked for missing input. Default: `fields`. */
  validationOrder?: readonly Field[];
  /** The record's field for the time at which the form was submitted. */
  time?: string;
  /** Who sets `time`. Default: the phone. */
  timeSetBy?: 'service';
  /** Further fields of the request, with fixed values. */
  fixedValues?: RecordData;
}

export const STAGE_LABELS: Record<Stage['name'], string> = {
  create: '上报',
  dispatch: '分派',
  process: '处理',
  accept: '验收',
};

/** Titles of the steps in a record's history, by the state or the result of the step. */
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
  /** In the list of the user's records, the tab shows only records with the user's member id in this field. */
  ownFilter?: Pick<SearchFilter, 'name' | 'op'>;
}

/** The records that a list shows: those that concern the user (`mine`), or all records of the selected school. */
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
  /** The app id of the kind, as in `core/features/features.ts`. */
  id: 'danger' | 'equipment' | 'dispute';
  pagePrefix: 'Danger' | 'Repair' | 'Dispute';
  service: ApiKey;
  path: string;
  /** The path of the history request, relative to `path`. */
  historyPath: string;
  /** The path for likes of comments, not relative to `path`. */
  commentLikesPath: string;
  /** The prefix of the kind's rights, such as "danger" in "danger:create". */
  rightPrefix: string;
  /** The kind's name in `SchoolArea.codeSupport`, the list of kinds that an area's QR code accepts. */
  scanKind: string;
  /** Whether records are about devices: reports can start from a device's QR code, and lists can filter by device. */
  isAboutDevices?: true;
  filter: 'danger' | 'repair' | 'dispute';
  texts: Record<'app' | 'report' | 'detail' | 'todo' | 'done', string> & {
    /** Shown instead of a form that the user can't submit. Default: the next stage and its handlers or acceptors. */
    waiting?: string;
  };
  /** Set if the kind has pages that submit all remaining stages at once. `report` is the heading for a new report. */
  quick?: { pagePrefix: 'Danger' | 'Repair'; report: string };
  /** One of these rights is needed to see the history and other users' records. Default: no right is needed. */
  oversight?: readonly string[];
  scopes: readonly [mine: RecordScope, school: RecordScope];
  todoTabs: readonly Tab[];
  /** Whether reporters can cancel a report only until a dispatcher has read it. */
  cancelUntilRead?: true;
  /** How long the submit button of a new report waits for further taps, in milliseconds. */
  debounceTime: number;
  /** The field that determines the areas of a report. */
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

/**
 * Whether the service has handled a submission whose reply was lost. The record has then changed since `before` and
 * contains the entered values.
 */
export function wasHandled(
  now: RecordData,
  before: RecordData,
  stages: readonly Stage[],
  entered: RecordData,
): boolean {
  // Services can return the names of optional persons, such as assistants, without their ids.
  const sent = stages.flatMap(({ fields }) => fields).filter((field) => field.control !== 'persons' || field.missing);
  const keys = sent.map(({ key }) => key);
  // The result "PROCESSING" can leave the state as it was. Only the update time then shows that the record has changed.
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

/** Returns the index of the stage that a record waits for: 0 if cancelled, `stages.length` if completed. */
export function stageOf({ stages }: RecordKind, { state }: RecordData): number {
  if (state === 'COMPLETED') return stages.length;
  // Kinds without an acceptance stage end with the processing stage.
  return Math.min(STAGE_OF_STATE[state] ?? 1, stages.length - 1);
}

/** Returns the last completed stages, at most two, to be shown above the form of the next stage. */
export function lastStages(kind: RecordKind, record: RecordData): Stage[] {
  const next = stageOf(kind, record);
  if (!next) return [];
  // If the record was returned to stage `next`, the stage after it contains the reason. A record that waits for its
  // dispatch (stage 1) shows neither the report (stage 0) nor an earlier dispatch.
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

/** Returns a completed stage in the form that `app-steps` shows. */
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
