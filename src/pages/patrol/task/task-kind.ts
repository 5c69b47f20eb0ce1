import { signal, type WritableSignal } from '@angular/core';
import type { RecordData } from '../../../components/fields/field';
import type { FindingForm, Found } from '../../../components/finding/finding';
import { pointOf } from '../../../components/finding/score';
import type { Reply } from '../../../core/requests/api.service';
import { fewAtATime } from '../../../core/requests/few-at-a-time';
import type { Place } from '../../../core/school/equipment.service';
import { toJson, withGaps } from '../../../core/texts/gaps';
import { groupBy } from '../../../core/texts/group-by';
import { looseList, looseRecord } from '../../../core/texts/loose';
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
import { Answer, type Said, type Subject } from './answer';

/** What belongs together on the screen: an area with its checks, the devices of one kind in an area, an indicator. */
export interface Group {
  id: string;
  name: string;
  /** Of devices: where they are, and what the plan calls them. */
  areaId?: string;
  place?: string;
  label?: string;
  /** The area above theirs, where another group reads alike. */
  above: WritableSignal<string>;
  /** The indicator that this one belongs to. */
  over?: { id: string; name: string };
  answers: readonly Answer[];
  /** An area without checks is answered itself. */
  whole?: boolean;
  folded: WritableSignal<boolean>;
}

/** Indicators under the one that they belong to. */
export function underPoints(groups: readonly Group[], folded: boolean) {
  return [...groupBy(groups, ({ over }) => over?.id).values()].map((within) => {
    return { name: within[0]!.over?.name, groups: within, folded: signal(folded) };
  });
}

/** Asks the patrol service about one task, or about a part of it. */
export type Ask = <T>(what: 'area' | 'security' | 'item', id?: string) => Promise<Reply<T[] | null>>;

/** What is special about patrols of areas, of devices, and of risks, which are scored. */
export interface TaskKind {
  /** Their pages begin so. */
  page: 'PatrolArea' | 'PatrolDevice' | 'PatrolResult';
  finding: FindingForm;
  remark: FindingForm;
  /** Reads the groups of a task; undefined when the service answers without any list. */
  load(ask: Ask, task: PatrolTask): Promise<Reply<Group[] | undefined>>;
  /** How the service calls the answers. */
  list: 'areaList' | 'deviceList' | 'securityList';
  draft(groups: readonly Group[]): RecordData[];
  /** A check tells of failures; what was remarked about the rest has to be there before. */
  draftBeforeCheck(groups: readonly Group[]): RecordData[];
  check(groups: readonly Group[], contactPhone: string): RecordData[];
  /** Whose to-dos a check may change. */
  changes: string;
}

const all = (groups: readonly Group[]) => groups.flatMap(({ answers }) => answers);
const group = ({ name = '', ...more }: Omit<Group, 'above' | 'folded'>): Group => ({
  ...more,
  name,
  above: signal(''),
  folded: signal(false),
});

/** An area as it was chosen; of some only the id was kept. */
function placeIn(value: unknown): Place | undefined {
  const [first] = looseList<Place | string>(value);
  return typeof first === 'string' ? { id: first, name: first } : first?.id ? first : undefined;
}

function foundIn({ description = '', images, audio, audioLength = '', areaId }: Omit<RiskCheckItem, 'id'>): Found {
  return {
    text: description,
    images: looseList<string | { url: string }>(images).map((one) => (typeof one === 'string' ? one : one.url)),
    voice: audio ? { url: audio, duration: audioLength } : undefined,
    area: placeIn(areaId),
  };
}

/** A checked task tells its findings in words alone. */
function answerTo({ state }: PatrolTask, about: Subject, { found, ...verdict }: Said): Answer {
  const brief = state === 'CHECKED' && !verdict.passed;
  return new Answer({ ...about, name: about.name ?? '' }, { ...verdict, found: brief ? { text: found.text } : found });
}

/** A remark on something in order has no voice note. */
function judgedAs(passed: boolean, text: unknown): Said {
  const found = foundIn(looseRecord<FindingText>(text) as RiskCheckItem);
  return { passed, point: '', found: passed ? { ...found, voice: undefined } : found };
}

/** What was written about something, in the words of the service. */
function told(answer: Answer) {
  const { text = '', images = [], voice, area } = answer.said().found;
  return { description: text, images, audio: voice?.url ?? '', audioLength: voice?.duration ?? '', area };
}

function saved(answer: Answer): RecordData {
  const { description, images, audio, audioLength } = told(answer);
  const passed = answer.fails() ? 0 : 1;
  return { ...answer.about.known, description, images: images.join(), audio, audioLength, passed };
}

const judged = {
  remark: { placeholder: '巡查情况描述' },
  draft: (groups: readonly Group[]) => all(groups).map(saved),
  check: (groups: readonly Group[], contactPhone: string) =>
    all(groups)
      .filter((answer) => answer.fails())
      .map((answer) => {
        const { description, images, audio } = told(answer);
        const report = { description, images: images.join(), audio, video: '', state: 'CREATED', contactPhone };
        return { ...answer.about.known, ...report };
      }),
};

const AREA: TaskKind = {
  ...judged,
  page: 'PatrolArea',
  finding: { record: '安全隐患', placeholder: '隐患描述', missing: '请填写隐患描述', voice: true },
  async load(ask, task) {
    const reply = await ask<PatrolAreaEntry>('area');
    if (!reply.ok) return reply;
    const groups = reply.data?.map((area) => {
      const whole = !area.items?.length;
      const answer = ({ id, name, passed, dangerText }: PatrolAreaItem) => {
        const known = { patrolAreaId: area.id, patrolAreaItemId: whole ? '' : id, areaId: area.areaId };
        return answerTo(task, { id, name, known }, judgedAs(passed, dangerText));
      };
      return group({ id: area.id, name: area.name, whole, answers: (whole ? [area] : area.items!).map(answer) });
    });
    return { ok: true, data: groups };
  },
  list: 'areaList',
  draftBeforeCheck: (groups) =>
    all(groups.filter(({ answers }) => answers.some((answer) => !answer.fails()))).map(saved),
  changes: 'patrol,danger',
};

const DEVICE: TaskKind = {
  ...judged,
  page: 'PatrolDevice',
  finding: { record: '设备报修', placeholder: '文字描述', missing: '请填写文字描述', voice: true },
  async load(ask, task) {
    const entries = task.device ?? [];
    let failed: Reply<Group[]> | undefined;
    let listed = !entries.length;
    const groups = await fewAtATime(
      entries,
      async ({ id, name, areaId, areaName, groupName }) => {
        const reply = await ask<PatrolDeviceItem>('item', id);
        if (!reply.ok) failed = reply;
        // An entry without a list has no devices, as long as others have one.
        const units = reply.ok ? reply.data : undefined;
        listed ||= !!units;
        const answers = (units ?? []).map(({ itemId, code, passed, repairText, ...device }) => {
          const known = { patrolDeviceId: id, patrolDeviceItemId: device.id, equipmentId: itemId, areaId };
          return answerTo(task, { id: device.id, name, code, place: areaName, known }, judgedAs(passed, repairText));
        });
        return group({ id, name, areaId, place: areaName, label: groupName || '无', answers });
      },
      // The user waits for all of them: with a gap the others are of no use.
      { atOnce: 24, wanted: () => !failed },
    );
    return failed ?? { ok: true, data: listed ? groups : undefined };
  },
  list: 'deviceList',
  draftBeforeCheck: (groups) =>
    all(groups)
      .filter((answer) => !answer.fails())
      .map(saved),
  changes: 'patrol,danger,equipment',
};

/** Each indicator sends all that it asks about, answered or not. */
function scores(groups: readonly Group[], tell: (words: ReturnType<typeof told>) => RecordData): RecordData[] {
  const detail = ({ answers }: Group) =>
    answers.map((answer) => ({ ...answer.about.known, point: answer.point(), ...tell(told(answer)) }));
  return groups
    .filter(({ answers }) => answers.length)
    .map((group) => ({ id: group.id, detail: toJson(detail(group)) }));
}

const RISK: TaskKind = {
  page: 'PatrolResult',
  finding: { ...AREA.finding, area: true },
  remark: judged.remark,
  async load(ask, task) {
    const reply = await ask<RiskIndicatorRow>('security');
    if (!reply.ok) return reply;
    const groups = reply.data?.map((row) => {
      const answers = looseList<RiskCheckItem>(row.detail).map((item) => {
        const { id, name, accident, score, level, measure } = withGaps(item);
        const [full, point] = [pointOf(score) || 0, Number.isNaN(pointOf(item.point)) ? '' : item.point!];
        const known = { id, name, accident, score, level, measure };
        return answerTo(task, { id, name, full, known }, { passed: false, point, found: foundIn(item) });
      });
      const { securityPointId, securityPointName = '', securityPointChildName = '' } = row;
      const over = { id: securityPointId, name: securityPointName };
      return group({ id: row.id, name: securityPointChildName, over, answers });
    });
    return { ok: true, data: groups };
  },
  list: 'securityList',
  draft: (groups) => scores(groups, ({ area, ...words }) => ({ ...words, areaId: area ? [area] : [] })),
  draftBeforeCheck: () => [],
  check: (groups, contactPhone) =>
    scores(groups, ({ area, images, ...words }) => {
      return { ...words, images: images.join(), areaId: area?.id ?? '', contactPhone };
    }),
  changes: 'patrol,danger',
};

const KINDS: Partial<Record<PatrolKind, TaskKind>> = { DEVICE, SECURITY: RISK };

export function kindOf({ patrolType }: PatrolTask): TaskKind {
  return KINDS[patrolType] ?? AREA;
}
