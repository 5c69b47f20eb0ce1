/*
 * Tests the stage logic that the kinds share, using the real settings of dangers, repairs and
 * disputes. `drafted` fills a `Draft` as a user would, and the tests then check validation
 * messages, request bodies, the next stage, the stages shown, and the recognition of requests
 * whose reply was lost. Tests that compare times freeze the clock, since the bodies contain the
 * current time and a deadline derived from it.
 */
import { Draft } from '../../components/fields/draft';
import type { Field } from '../../components/fields/field';
import { DANGER } from './danger';
import { DISPUTE } from './dispute';
import { bodyOf, lastStages, stageOf, wasHandled } from './record-kind';
import { REPAIR } from './repair';

/**
 * The device below has another area, so a test can tell whether the preselected area or the
 * device's own was used.
 */
const place = { id: 'a1', name: '一楼' };
const unit = { id: 'u42', name: '饮水机', area: { id: 'a3', name: '三楼' } };
const person = { ids: ['7', '15'], names: ['甲', '乙'] };

/** `entered` contains the user's input by field key. `start` contains the preselected values. */
function drafted(kind: typeof DANGER, entered: Record<string, unknown>, start = {}) {
  const draft = new Draft(() => ({ phone: '13800000002', ...start }));
  const fields: readonly Field[] = kind.stages.flatMap((stage) => stage.fields);
  // `in` also accepts empty values: an entered "" clears a field, while an absent key leaves its
  // preselected value.
  for (const field of fields) if (field.key in entered) draft.of<unknown>(field).set(entered[field.key]);
  return { draft, fields, body: () => bodyOf(kind.stages, draft) };
}

/**
 * Has no area, and `repair` no device, so that each row decides whether to preselect one.
 */
const danger = { description: '门坏了', level: 'NORMAL', type: 'OTHER', handler: person, acceptor: person };
const repair = { description: '漏水', handler: person, acceptor: person };
const chosen = { typeId: { id: 7 }, relationId: { id: 't2' }, handler: person, defuseSuggest: '先分开' };

// Each row has the kind, the input, the preselected values and the expected message. Rows with two
// problems fix the priority: an empty level beats the invalid phone number "1", and an amount out
// of range beats that same number. 9999999999 is still accepted, 10000000000 isn't. A description
// of only whitespace counts as missing.
test.each([
  [DANGER, { ...danger, description: '' }, {}, '请填写隐患内容'],
  [DANGER, danger, {}, '请选择所在区域'],
  [DANGER, { ...danger, level: '', contactPhone: '1' }, { area: place }, '请选择隐患级别'],
  [DANGER, { ...danger, handler: { ids: [], names: [] } }, { area: place }, '请选择负责人'],
  [DANGER, { ...danger, contactPhone: '12800000002' }, { area: place }, '请输入正确的手机号'],
  [DANGER, { ...danger, contactPhone: '' }, { area: place }, undefined],
  [REPAIR, repair, {}, '请选择报修设备'],
  [REPAIR, { ...repair, amount: '10000000000', contactPhone: '1' }, { equipment: unit }, '金额超出范围'],
  [REPAIR, { ...repair, amount: '9999999999' }, { equipment: unit }, undefined],
  [DISPUTE, { handler: person, description: ' \n' }, { area: place }, '请填写纠纷文字描述'],
  [DISPUTE, { handler: person, description: '争吵' }, {}, '请选择所在区域'],
  [DISPUTE, { ...chosen, description: '争吵' }, { area: place }, undefined],
])('a form check reports the first missing field, or else the last invalid value', (kind, entered, start, problem) => {
  const { draft } = drafted(kind, entered, start);
  // Stages without a `validationOrder` are checked in the order of their fields.
  expect(draft.check(kind.stages.flatMap(({ fields, validationOrder = fields }) => validationOrder))).toBe(problem);
});

test('a danger report contains all entered values, even cleared texts', () => {
  // 09:30:12.345 at +08:00 is 01:30:12.345 in UTC. The expected deadline is three days later at
  // 18:00 at +08:00, with the milliseconds kept.
  vi.useFakeTimers({ now: new Date('2026-03-01T09:30:12.345+08:00') });
  const body = drafted(DANGER, { ...danger, contactPhone: '', suggestion: '' }, { area: place }).body();
  // Restored before the assertion, so that a failing comparison doesn't leave the clock frozen for
  // later tests.
  vi.useRealTimers();
  const now = '2026-03-01T01:30:12.345Z';
  // `toEqual` ignores keys that are `undefined` but not `null`, so `audio` and `assistors` must
  // really be sent as `null`. The three submission times are equal because `bodyOf` reads the
  // clock once.
  expect(body).toEqual({
    description: '门坏了',
    audio: null,
    areaIds: ['a1'],
    contactPhone: '',
    level: 'NORMAL',
    type: 'OTHER',
    solveEndTime: '2026-03-04T10:00:00.345Z',
    handler: '7,15',
    assistors: null,
    acceptor: '7,15',
    processState: 'PROCESSED',
    verifyState: 'PASSED',
    suggestion: '',
    dispatchTime: now,
    processTime: now,
    acceptanceTime: now,
  });
});

test('the dispatch of a dispute is sent without `dispatchTime`, which the service sets', () => {
  vi.useFakeTimers({ now: new Date('2026-03-01T09:30:12.345+08:00') });
  const { draft } = drafted(DISPUTE, { handler: person, defuseSuggest: '先分开' });
  // Index 1 alone is the dispatch, so no field of the report may appear in the body.
  const body = bodyOf(DISPUTE.stages.slice(1, 2), draft);
  vi.useRealTimers();
  expect(body).toEqual({
    handler: '7,15',
    assistor: null,
    police: null,
    plan: 'STABLE',
    defuseSuggest: '先分开',
    solveEndTime: '2026-03-04T10:00:00.345Z',
  });
});

// "PROCESSED" and "RESOLVED" stand for index 3 in general, but disputes have three stages, so the
// result is capped at 2. Only "COMPLETED" reaches 3.
test.each([
  ['CANCELED', 0],
  ['CREATED', 1],
  ['PROCESSING', 2],
  ['PROCESSED', 2],
  ['RESOLVED', 2],
  ['COMPLETED', 3],
])('for a dispute in the state %s, `stageOf` returns %i', (state, stage) => {
  expect(stageOf(DISPUTE, { state })).toBe(stage);
});

test('a repair has the area of its device, or else the preselected area', () => {
  const { draft } = drafted(REPAIR, {}, { area: place });
  expect(draft.places(REPAIR.subject)).toEqual([place]);
  draft.of<unknown>(REPAIR.subject).set(unit);
  expect(draft.places(REPAIR.subject)).toEqual([unit.area]);
  // This device has no area of its own, so the preselected one applies again.
  draft.of<unknown>(REPAIR.subject).set({ id: 'u43', name: '电梯' });
  expect(draft.places(REPAIR.subject)).toEqual([place]);
});

// "CREATED" leads to index 1, where only the processing stage is a candidate, and it appears only
// if it has a result. In the "ASSIGNED" row with two results, the dispatch, processing and
// acceptance all have data, and the last two are kept.
test.each([
  ['CREATED', {}, []],
  ['CREATED', { processState: 'RETURN' }, ['process']],
  ['ASSIGNED', {}, ['dispatch']],
  ['ASSIGNED', { processState: 'PROCESSED', verifyState: 'UNPASSED' }, ['process', 'accept']],
  ['RESOLVED', { processState: 'PROCESSED' }, ['process']],
  ['CANCELED', { processState: 'RETURN' }, []],
])('a danger in the state %s with %o shows the stages %j', (state, results, names) => {
  // `level` gives the dispatch data in every row, so its absence from a result comes from the
  // selection and not from an empty record.
  const record = { state, level: 'NORMAL', ...results };
  expect(lastStages(DANGER, record).map(({ name }) => name)).toEqual(names);
});

const order = { handler: '7,15', assistor: '9', plan: 'STABLE', defuseSuggest: '先分开' };
/**
 * The sent deadline is 355 ms before the stored one and is text instead of a number; both must
 * count as equal.
 */
const sent = { ...order, solveEndTime: '2026-03-04T10:00:00.645Z' };
/**
 * `assistor` is absent although it was sent: optional persons are left out of the comparison.
 */
const stored = { ...order, assistor: undefined, state: 'ASSIGNED', solveEndTime: Date.parse('2026-03-04T10:00:01Z') };
const continued = { processState: 'PROCESSING', processDescription: '' };

// Equal values aren't enough: with the state still "CREATED", the dispatch doesn't count as
// handled. A later state such as "COMPLETED" does count. A repeated "PROCESSING" needs a new
// `updateTime`, here 2 instead of 1. The last row has a changed time but another description, so
// it is someone else's step.
test.each([
  ['dispatch', 'CREATED', sent, stored, true],
  ['dispatch', 'CREATED', sent, { ...stored, state: 'COMPLETED' }, true],
  ['dispatch', 'CREATED', sent, { ...stored, state: 'CREATED' }, false],
  ['dispatch', 'CREATED', sent, { ...stored, handler: '8' }, false],
  ['dispatch', 'CREATED', sent, { ...stored, defuseSuggest: null }, false],
  ['process', 'PROCESSING', continued, { state: 'PROCESSING', updateTime: 2, processState: 'PROCESSING' }, true],
  ['process', 'PROCESSING', continued, { state: 'PROCESSING', updateTime: 1, processState: 'PROCESSING' }, false],
  ['process', 'PROCESSING', continued, { state: 'PROCESSING', ...continued, processDescription: '等配件' }, false],
])('a %s request was handled if the record changed to the sent values', (name, state, entered, now, handled) => {
  const stages = DISPUTE.stages.filter((stage) => stage.name === name);
  expect(wasHandled(now, { state, updateTime: 1 }, stages, entered)).toBe(handled);
});
