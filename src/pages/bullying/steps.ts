/*
 * Turns a report and its processing steps into the titled lines that the step display takes, and
 * collects the persons to call. The functions keep no state: person ids are looked up in the staff
 * list that the caller passes, and times in seconds become milliseconds.
 */
import { text, timeInWords } from '../../components/fields/field';
import type { PersonToCall, Step } from '../../components/records/steps.component';
import { sameId, strUrlToList } from '../../core/texts/texts';
import { mToMs } from '../../core/texts/times';
import type { BullyingReport, ProcessStep, Staff } from './report';

/** The field for the text of a report. */
export const DESCRIPTION = text(
  'description',
  '欺凌文字描述',
  '请输入欺凌文字描述：包括欺凌人员、欺凌过程（200字以内）',
  '请填写欺凌描述',
  200,
);

/**
 * The keys mix values of `processState` and `recordState`, because `stepOf` looks up whichever it
 * finds. A new state needs an entry here, or its title stays empty.
 */
const TITLES: Record<string, string> = {
  RETURN: '退回',
  UNDEFUSE: '持续处理中',
  PROCESSING: '持续处理中',
  DEFUSE: '已化解',
  COMPLETED: '已化解',
  ASSIGN: '已分派',
  ASSIGNED: '已分派',
  CANCELED: '撤销',
};
const ASSIGNMENTS = ['ASSIGN', 'ASSIGNED'];
const SETTLEMENTS = ['DEFUSE', 'COMPLETED'];
const NONE = '无';

/**
 * Keeps the order of the ids and drops those that aren't in `staff`. The result holds the objects
 * of `staff` themselves, on which `peopleToCall` relies.
 */
function personsOf(ids: string | null | undefined, staff: readonly Staff[]): Staff[] {
  return strUrlToList(ids).flatMap((id) => staff.find((one) => sameId(one.id, id)) ?? []);
}

export function stepOf(step: ProcessStep, staff: readonly Staff[] = []): Step {
  const { processState, recordState, description, createTime } = step;
  // The action says more than the resulting state: a step with "RETURN" and "CREATED" gets the
  // title 退回, while "CREATED" alone has no title.
  const code = processState || recordState;
  const title = TITLES[code] ?? '';
  const base = { title, time: mToMs(createTime), media: step.images ?? '' };
  if (!ASSIGNMENTS.includes(code)) {
    // A revocation only repeats the description of the report.
    const explanation = recordState === 'CANCELED' ? '' : description || NONE;
    return {
      ...base,
      lines: [
        ['处理状态', SETTLEMENTS.includes(code) ? title : ''],
        ['情况说明', explanation],
      ],
    };
  }
  // Gives an empty text if nobody is found, so that the lines below can fall back to `NONE`.
  const names = (ids?: string | null) =>
    personsOf(ids, staff)
      .map(({ name }) => name)
      .join('、');
  return {
    ...base,
    lines: [
      ['化解负责人', names(step.defuseId) || NONE],
      ['化解协办人', names(step.helperId) || NONE],
      ['处理校警', names(step.policeId)],
      ['化解欺凌建议', description || NONE],
      ['化解时限', timeInWords(mToMs(step.defuseEndTime)) ?? NONE],
    ],
  };
}

/** Returns the persons to whom a step assigns the report, if any. */
export function peopleToCall(step: ProcessStep, staff: readonly Staff[]): PersonToCall[] {
  const { processState, defuseId, helperId, policeId } = step;
  const people =
    processState === 'ASSIGN' ? [defuseId, helperId, policeId].flatMap((ids) => personsOf(ids, staff)) : [];
  // Duplicates must go before the mapping, since the set compares objects and the mapping creates
  // new ones. With `defuseId` "3,5" and `helperId` "5", person 5 is listed once.
  return [...new Set(people)].map(({ name, phone, mobile }) => ({ name, phone: phone || mobile }));
}

export function reportStepOf(report: BullyingReport): Step {
  const { updateBy, mobile, description, voidUrl, voidTime, images, regionName, createTime } = report;
  return {
    title: '上报信息',
    time: mToMs(createTime),
    lines: [
      ['上报人', updateBy || '游客'],
      ['上报人联系方式', mobile || '未填写联系方式'],
      ['描述', description],
      ['上报区域', regionName || '校内'],
      ['语音', voidUrl ? '' : '暂无语音描述'],
    ],
    voice: voidUrl,
    voiceLength: voidTime,
    media: images ?? '',
  };
}
