import { signal, type WritableSignal } from '@angular/core';
import type { RecordData } from '../../../components/fields/field';
import type { FindingForm, FindingContent } from '../../../components/finding/finding';
import { parseScore } from '../../../components/finding/score';
import type { Reply } from '../../../core/requests/api.service';
import { fewAtATime } from '../../../core/requests/few-at-a-time';
import type { RecordApp } from '../../../core/requests/record-changes';
import type { Place } from '../../../core/school/equipment.service';
import { toJson, withNulls } from '../../../core/texts/nulls';
import { groupBy } from '../../../core/texts/group-by';
import { parseList, parseRecord } from '../../../core/texts/loose';
import {
  type FindingText,
  type PatrolAreaEntry,
  type PatrolAreaItem,
  type PatrolDeviceItem,
  type PatrolKind,
  type PatrolTask,
  type RiskCheckItem,
  type RiskIndicatorRow,
} from '../patrol';
import { Answer, type AnswerContent, type Subject } from './answer';

/** The answers about one area, one kind of device in an area, or one second-level indicator. */
export interface Group {
  id: string;
  name: string;
  /** Only set for devices. */
  areaId?: string;
  /** Only set for devices. */
  areaName?: string;
  /** Such as "门卫室-灭火器( 3 )". Only set for devices. */
  label?: string;
  /** Set if another group has the same `name` and `areaName`. */
  parentArea: WritableSignal<string>;
  parentIndicator?: { id: string; name: string };
  answers: readonly Answer[];
  /** Whether the group is an area without items. */
  isWholeArea?: boolean;
  folded: WritableSignal<boolean>;
}

/** Groups second-level indicators by their first-level indicator. */
export function groupByIndicator(groups: readonly Group[], folded: boolean) {
  return [...groupBy(groups, ({ parentIndicator }) => parentIndicator?.id).values()].map((children) => {
    return { name: children[0]!.parentIndicator?.name, groups: children, folded: signal(folded) };
  });
}

/** Requests the areas or indicators of a task or, with "item", the devices of group `id`. */
export type Ask = <T>(what: 'area' | 'security' | 'item', id?: string) => Promise<Reply<T[] | null>>;

/** The differences between patrols of areas, devices and risks. Only risks get a score. */
export interface TaskKind {
  /** The prefix of page names such as `PatrolAreaCheckPage`. `PatrolResult` stands for risks. */
  page: 'PatrolArea' | 'PatrolDevice' | 'PatrolResult';
  finding: FindingForm;
  remark: FindingForm;
  /** Reads the groups of a task. `data` is undefined if the service sends no list. */
  load(ask: Ask, task: PatrolTask): Promise<Reply<Group[] | undefined>>;
  /** The request field that contains the answers. */
  answersField: 'areaList' | 'deviceList' | 'securityList';
  draftAnswers(groups: readonly Group[]): RecordData[];
  /** Returns the draft to save before submitting: submissions lack the remarks on passed answers. */
  answersToSaveFirst(groups: readonly Group[]): RecordData[];
  submittedAnswers(groups: readonly Group[], contactPhone: string): RecordData[];
  /** The apps whose records a submission may change. */
  changes: readonly RecordApp[];
}

const answersOf = (groups: readonly Group[]) => groups.flatMap(({ answers }) => answers);
const createGroup = ({ name = '', ...more }: Omit<Group, 'parentArea' | 'folded'>): Group => ({
  ...more,
  name,
  parentArea: signal(''),
  folded: signal(false),
});

/** Some findings contain only the id of the area. */
function readArea(value: unknown): Place | undefined {
  const [first] = parseList<Place | string>(value);
  return typeof first === 'string' ? { id: first, name: first } : first?.id ? first : undefined;
}

function readFinding({
  description = '',
  images,
  audio,
  audioLength = '',
  areaId,
}: Omit<RiskCheckItem, 'id'>): FindingContent {
  return {
    text: description,
    images: parseList<string | { url: string }>(images).map((one) => (typeof one === 'string' ? one : one.url)),
    voice: audio ? { url: audio, duration: audioLength } : undefined,
    area: readArea(areaId),
  };
}

/** Checked tasks show only the text of a finding. */
function createAnswer({ state }: PatrolTask, subject: Subject, { finding, ...verdict }: AnswerContent): Answer {
  const brief = state === 'CHECKED' && !verdict.passed;
  return new Answer(
    { ...subject, name: subject.name ?? '' },
    { ...verdict, finding: brief ? { text: finding.text } : finding },
  );
}

/** Reads the finding of a failed answer or the remark on a passed one. Remarks have no voice note. */
function readVerdict(passed: boolean, text: unknown): AnswerContent {
  const finding = readFinding(parseRecord<FindingText>(text) as RiskCheckItem);
  return { passed, point: '', finding: passed ? { ...finding, voice: undefined } : finding };
}

/** Returns the finding or remark with the service's field names. */
function findingFields(answer: Answer) {
  const { text = '', images = [], voice, area } = answer.content().finding;
  return { description: text, images, audio: voice?.url ?? '', audioLength: voice?.duration ?? '', area };
}

function draftEntry(answer: Answer): RecordData {
  const { description, images, audio, audioLength } = findingFields(answer);
  const passed = answer.fails() ? 0 : 1;
  return { ...answer.subject.fields, description, images: images.join(), audio, audioLength, passed };
}

const PASS_OR_FAIL = {
  remark: { placeholder: '巡查情况描述' },
  draftAnswers: (groups: readonly Group[]) => answersOf(groups).map(draftEntry),
  submittedAnswers: (groups: readonly Group[], contactPhone: string) =>
    answersOf(groups)
      .filter((answer) => answer.fails())
      .map((answer) => {
        const { description, images, audio } = findingFields(answer);
        const report = { description, images: images.join(), audio, video: '', state: 'CREATED', contactPhone };
        return { ...answer.subject.fields, ...report };
      }),
};

const AREA: TaskKind = {
  ...PASS_OR_FAIL,
  page: 'PatrolArea',
  finding: { record: '安全隐患', placeholder: '隐患描述', missing: '请填写隐患描述', voice: true },
  async load(ask, task) {
    const reply = await ask<PatrolAreaEntry>('area');
    if (!reply.ok) return reply;
    const groups = reply.data?.map((area) => {
      const isWholeArea = !area.items?.length;
      const answer = ({ id, name, passed, dangerText }: PatrolAreaItem) => {
        const fields = { patrolAreaId: area.id, patrolAreaItemId: isWholeArea ? '' : id, areaId: area.areaId };
        return createAnswer(task, { id, name, fields }, readVerdict(passed, dangerText));
      };
      const answers = (isWholeArea ? [area] : area.items!).map(answer);
      return createGroup({ id: area.id, name: area.name, isWholeArea, answers });
    });
    return { ok: true, data: groups };
  },
  answersField: 'areaList',
  answersToSaveFirst: (groups) =>
    answersOf(groups.filter(({ answers }) => answers.some((answer) => !answer.fails()))).map(draftEntry),
  changes: ['patrol', 'danger'],
};

const DEVICE: TaskKind = {
  ...PASS_OR_FAIL,
  page: 'PatrolDevice',
  finding: { record: '设备报修', placeholder: '文字描述', missing: '请填写文字描述', voice: true },
  async load(ask, task) {
    const entries = task.device ?? [];
    let failed: Reply<Group[]> | undefined;
    let allListsMissing = entries.length > 0;
    const groups = await fewAtATime(
      entries,
      async ({ id, name, areaId, areaName, groupName }) => {
        const reply = await ask<PatrolDeviceItem>('item', id);
        if (!reply.ok) failed = reply;
        // A missing list counts as an empty one, unless all lists are missing.
        const units = reply.ok ? reply.data : undefined;
        allListsMissing &&= !units;
        const answers = (units ?? []).map(({ itemId, code, passed, repairText, ...device }) => {
          const fields = { patrolDeviceId: id, patrolDeviceItemId: device.id, equipmentId: itemId, areaId };
          return createAnswer(task, { id: device.id, name, code, areaName, fields }, readVerdict(passed, repairText));
        });
        return createGroup({ id, name, areaId, areaName, label: groupName || '无', answers });
      },
      // Loads many lists at the same time, because the user waits for all of them. Stops after a failure.
      { atOnce: 24, wanted: () => !failed },
    );
    return failed ?? { ok: true, data: allListsMissing ? undefined : groups };
  },
  answersField: 'deviceList',
  answersToSaveFirst: (groups) =>
    answersOf(groups)
      .filter((answer) => !answer.fails())
      .map(draftEntry),
  changes: ['patrol', 'danger', 'equipment'],
};

/** Returns the indicators with their items, including items without a score. */
function indicatorsToSend(
  groups: readonly Group[],
  fieldsOf: (finding: ReturnType<typeof findingFields>) => RecordData,
): RecordData[] {
  const detail = ({ answers }: Group) =>
    answers.map((answer) => ({ ...answer.subject.fields, point: answer.point(), ...fieldsOf(findingFields(answer)) }));
  return groups
    .filter(({ answers }) => answers.length)
    .map((group) => ({ id: group.id, detail: toJson(detail(group)) }));
}

const RISK: TaskKind = {
  page: 'PatrolResult',
  finding: { ...AREA.finding, area: true },
  remark: PASS_OR_FAIL.remark,
  async load(ask, task) {
    const reply = await ask<RiskIndicatorRow>('security');
    if (!reply.ok) return reply;
    const groups = reply.data?.map((row) => {
      const answers = parseList<RiskCheckItem>(row.detail).map((item) => {
        const { id, name, accident, score, level, measure } = withNulls(item);
        const fullScore = parseScore(score) || 0;
        const point = Number.isNaN(parseScore(item.point)) ? '' : item.point!;
        const fields = { id, name, accident, score, level, measure };
        return createAnswer(
          task,
          { id, name, fullScore, fields },
          { passed: false, point, finding: readFinding(item) },
        );
      });
      const { securityPointId, securityPointName = '', securityPointChildName = '' } = row;
      const parentIndicator = { id: securityPointId, name: securityPointName };
      return createGroup({ id: row.id, name: securityPointChildName, parentIndicator, answers });
    });
    return { ok: true, data: groups };
  },
  answersField: 'securityList',
  draftAnswers: (groups) =>
    indicatorsToSend(groups, ({ area, ...finding }) => ({ ...finding, areaId: area ? [area] : [] })),
  answersToSaveFirst: () => [],
  submittedAnswers: (groups, contactPhone) =>
    indicatorsToSend(groups, ({ area, images, ...finding }) => {
      return { ...finding, images: images.join(), areaId: area?.id ?? '', contactPhone };
    }),
  changes: ['patrol', 'danger'],
};

const KINDS: Partial<Record<PatrolKind, TaskKind>> = { DEVICE, SECURITY: RISK };

export function kindOf({ patrolType }: PatrolTask): TaskKind {
  return KINDS[patrolType] ?? AREA;
}
