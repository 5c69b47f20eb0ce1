/*
 * Lists what a patrol task has to check, stores the answers, and turns failures into danger and
 * repair reports. `areasOf`, `devicesOf` and `risksOf` build the items from the task, each with an
 * id under which `task.answers` keeps its answer; `answersIn` accepts only these ids. A draft just
 * adds answers, while `finish` also clears outdated failures and closes the task. Ids must
 * therefore be built the same way for listing, saving and finishing.
 */
import { checksOf } from './danger.ts';
import { pointOf } from './patrol-plans.ts';
import { deviceEntriesOf, parseJson, type PatrolTasks, type Task } from './patrol-tasks.ts';
import { refuse, requireFields, type Call, type Json, type Service } from './router.ts';
import type { World } from './school.ts';

/** The fields of each answer for an area or a device. */
const ANSWER_FIELDS = ['areaId', 'description', 'images', 'audio'];

const detailsOf = ({ description = '', images = '', audio = '', audioLength = '' }: Json) =>
  JSON.stringify({ description, images, audio, audioLength });

/**
 * An item without an answer counts as passed and has no text field.
 */
const answerFields = ({ answers }: Task, id: string, text: 'dangerText' | 'repairText') => ({
  passed: answers.get(id)?.passed ?? true,
  ...(answers.has(id) && { [text]: answers.get(id).text }),
});
const areasOf = (task: Task) =>
  (task.group.areas ?? []).map(({ id: areaId, name }) => {
    const id = `${task.id}-${areaId}`;
    const checks = checksOf(name);
    // An area without checks is answered as a whole, under its own id. Otherwise only its checks
    // are answered, under ids that end in `-check-1`, `-check-2` and so on.
    if (!checks.length) return { id, name, areaId, ...answerFields(task, id, 'dangerText') };
    const items = checks.map((check, index) => {
      const item = `${id}-check-${index + 1}`;
      return { id: item, name: check, ...answerFields(task, item, 'dangerText') };
    });
    // One failed check makes the whole area fail.
    return { id, name, areaId, passed: items.every(({ passed }) => passed), items };
  });
const risksOf = ({ id, group, answers }: Task) =>
  (group.securityIds ?? []).map((security) => {
    const { items, ...point } = pointOf(security);
    const row = `${id}-${security}`;
    // The stored answer is spread last, so its values replace those of the point's item. This
    // happens in a copy, which leaves the item itself unchanged.
    return { id: row, ...point, items: items.map((item) => ({ ...item, ...answers.get(`${row}-${item.id}`) })) };
  });

/**
 * Adds the routes for the items that a task checks, and for the members' answers. Returns a function that finishes a
 * past sample task.
 */
export function patrolChecks(service: Service<Call>, world: World, tasks: PatrolTasks) {
  const devicesOf = (task: Task) =>
    deviceEntriesOf(world, task).map(({ entry: { id }, units }) => ({
      id,
      items: units.map(({ id: itemId, code }) => {
        const item = `${id}-${itemId}`;
        return { id: item, patrolDeviceId: id, itemId, code, ...answerFields(task, item, 'repairText') };
      }),
    }));

  service.post('/v1/patrol/:id/area', (call) => areasOf(tasks.find(call.params.id, call)));
  service.post('/v1/patrol/:id/security', (call) =>
    risksOf(tasks.find(call.params.id, call)).map(({ items, ...row }) => ({ ...row, detail: JSON.stringify(items) })),
  );
  service.post('/v1/patrol/device/:id/item', (call) => {
    // The part of the id before the first dot is the task's id.
    const task = tasks.find(call.params.id.split('.')[0]!, call);
    return devicesOf(task).find(({ id }) => id === call.params.id)?.items;
  });

  /** Returns the answers in a request with their item ids. Refuses items of other tasks. */
  const answersIn = (task: Task, { areaList = [], deviceList = [], securityList = [] }: Json): [string, Json][] => {
    // For an area with checks, only the ids of the checks are known, not the area's own id.
    const known = new Set([
      ...areasOf(task).flatMap(({ id, items }) => items?.map((item) => item.id) ?? id),
      ...devicesOf(task).flatMap(({ items }) => items.map(({ id }) => id)),
      ...risksOf(task).flatMap(({ id, items }) => items.map((item) => `${id}-${item.id}`)),
    ]);
    // Uses the most specific id that isn't empty. A missing `passed` counts as a failure; only 1
    // or `"1"` is a pass. Items of risks are stored as sent, with a `point` instead of a result.
    const answers = [
      ...[...areaList, ...deviceList].map((answer: Json) => [
        answer.patrolAreaItemId || answer.patrolAreaId || answer.patrolDeviceItemId,
        { passed: Number(answer.passed ?? 0) === 1, text: detailsOf(answer) },
      ]),
      ...securityList.flatMap(({ id, detail }: Json) =>
        parseJson(detail).map((item: Json) => [`${id}-${item.id}`, item]),
      ),
    ] as [string, Json][];
    if (answers.some(([id]) => !known.has(id))) throw refuse(400, '巡查内容不属于该任务');
    return answers;
  };

  const checkAnswers = ({ areaList = [], deviceList = [] }: Json) => {
    requireFields(areaList, ...ANSWER_FIELDS, 'patrolAreaId');
    requireFields(deviceList, ...ANSWER_FIELDS, 'patrolDeviceId', 'equipmentId');
  };
  service.post('/v1/patrol/:id/temp/save', (call) => {
    const task = tasks.findOwn(call);
    checkAnswers(call.body);
    // `answersIn` checks the whole request before the loop starts, so a refused draft changes
    // nothing. Earlier answers to items that aren't sent remain.
    for (const [id, answer] of answersIn(task, call.body)) task.answers.set(id, answer);
  });

  /**
   * For areas and devices, the request contains only failures. A failure that only a draft contains has been corrected
   * since, and counts as passed.
   */
  const finish = (task: Task, body: Json, updateTime = Date.now()) => {
    // Must come before the deletion below, since it can refuse the request.
    const answers = new Map(answersIn(task, body));
    // If the draft had failures A and B and the request has only B, A is deleted and so passes,
    // and B is set again. Risk answers without `passed` are kept, hence the strict comparison with
    // `false`.
    for (const [id, { passed }] of task.answers) if (passed === false) task.answers.delete(id);
    for (const [id, answer] of answers) task.answers.set(id, answer);
    const { other = '', suggestion = '' } = body;
    Object.assign(task, { state: 'CHECKED', other, suggestion, updateTime });
  };
  service.post('/v1/patrol/:id/check', (call) => {
    const task = tasks.findOwn(call);
    // Collected before `finish`, so that a missing description or wrong area is refused while the
    // task is still unchanged. The reports are created last, after the answers have been accepted.
    const reports = reportsIn(call.body, call.member.domain);
    requireFields(call.body, 'other', 'suggestion', 'dangerList');
    requireFields(call.body.dangerList, 'images', 'audio', 'state', 'contactPhone');
    checkAnswers(call.body);
    finish(task, call.body);
    for (const [kind, report] of reports) world.reportCreators.get(kind)?.(report, call.member);
  });
  const reportsIn = (body: Json, domain: string): ['danger' | 'repair', Json][] => {
    const { areaList = [], dangerList = [], deviceList = [], securityList = [] } = body;
    // A risk is reported when it scores below its full score: 1.5 of 2 is, 2 of 2 isn't. An empty
    // `point` becomes `NaN`, which is never less, so it isn't reported.
    const risks = securityList
      .flatMap(({ detail }: Json) => parseJson(detail))
      .filter(({ point, score }: Json) => parseFloat(point) < score)
      .map((risk: Json) => ({ ...risk, state: 'CREATED' }));
    // Splits a list of areas: `a1,a2` becomes two ids.
    const withAreas = (report: Json) => ({ ...report, areaIds: String(report.areaId ?? '').split(',') });
    const dangers = [...areaList, ...risks, ...dangerList].map(withAreas);
    if (dangers.some(({ description, areaIds }) => !description || world.area(areaIds[0])?.domain !== domain)) {
      throw refuse(400, '请填写隐患描述和隐患区域');
    }
    // Covers all failed devices, including those that the next step drops because they are under
    // repair.
    if (deviceList.some(({ description }: Json) => !description)) throw refuse(400, '请填写故障描述');
    // devices that are being repaired aren't reported again
    const broken = deviceList.filter(({ equipmentId }: Json) =>
      world.units.some(({ id, state }) => id === equipmentId && state !== 'REPAIRING'),
    );
    return [
      ...dangers.map((danger) => ['danger', danger] as ['danger', Json]),
      ...broken.map((repair: Json) => ['repair', withAreas(repair)]),
    ];
  };

  /** Returns the answers of a finished sample task. Some items fail. */
  const sampleCheck = (task: Task, index: number): Json => {
    const found = (description: string) => ({ description, images: world.photo(description) });
    const [area] = areasOf(task);
    const unit = devicesOf(task)[0]?.items[0];
    const gate = world.areas.find(({ domain, name }) => domain === task.plan.domain && name === '门卫室');
    // None of these area and device answers has `passed`, so they count as failures. `row + place`
    // is 0 only for the first item of the first risk, which gets 1.5 points; the others get their
    // full score.
    return {
      suggestion: index % 3 ? '' : '建议雨天增加一次巡查',
      ...(area &&
        index % 4 === 0 && {
          areaList: [{ patrolAreaId: area.id, patrolAreaItemId: area.items?.[0]?.id, ...found('地面有积水') }],
        }),
      ...(unit && { deviceList: [{ patrolDeviceItemId: unit.id, ...found('压力指针在红区') }] }),
      securityList: risksOf(task).map(({ id, items }, row) => ({
        id,
        detail: JSON.stringify(
          items.map((item, place) =>
            row + place
              ? { ...item, point: item.score }
              : { ...item, point: 1.5, areaId: gate?.id, ...found('记录缺两天') },
          ),
        ),
      })),
    };
  };
  // Calls `finish` directly, so unlike the check route it creates no reports. The task is dated
  // nine hours after its start.
  return (task: Task, index: number) => finish(task, sampleCheck(task, index), task.startDate + 9 * 3_600_000);
}
