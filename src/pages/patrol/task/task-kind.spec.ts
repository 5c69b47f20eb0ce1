/*
 * Tests how stored rows become answers, and how answers become drafts and submissions again, for
 * tasks about areas, devices and risks. Most tests go through `open`, which feeds rows to the real
 * loading code in place of a service. The later tests cover `merge`, where the stored original,
 * the user's edit and a newer stored answer meet.
 */
import { signal } from '@angular/core';
import type { Page } from '../../../core/navigation/page';
import type { PatrolTask } from '../patrol';
import { Answer } from './answer';
import { OpenTask } from './open-task';
import { kindOf, type Ask } from './task-kind';

const A = 'https://a/1.jpg';
const B = 'https://a/2.jpg';

/** Opens a task for which the service returns these rows. */
async function open(facts: Partial<PatrolTask>, rows: object[]): Promise<OpenTask> {
  // `facts` comes last, so a test can override the defaults.
  const task = { id: 't', state: 'NEW', ...facts } as PatrolTask;
  // Gives the same rows for every request, whatever is asked.
  const ask = (async () => ({ ok: true, data: rows })) as unknown as Ask;
  const groups = await kindOf(task).load(ask, task);
  // Loading can succeed without data, so both are checked.
  if (!groups.ok || !groups.data) throw new Error('not loaded');
  // The user counts as a member, which keeps a new task editable. The page is an empty object,
  // because these tests never use it.
  return new OpenTask(task, groups.data, signal([]), () => true, {} as Page);
}

/**
 * Audio and its length are always present, so the tests can show where they are dropped.
 */
const text = (description: string, images = '') =>
  JSON.stringify({ description, images, audio: 'a', audioLength: '05' });
/**
 * Yields three answers: the first area has no items and is an answer itself, while the second
 * contributes one for each of its two items. Without `dangerText`, all three pass.
 */
const areaRows = (dangerText?: string) => [
  { id: 1, areaId: 7, name: '校门', passed: true, items: [] },
  {
    id: 2,
    areaId: 8,
    name: '教室',
    passed: false,
    items: [
      { id: 2, name: '门窗', passed: !dangerText, dangerText },
      { id: 3, name: '用电', passed: true, dangerText: text('刚换过') },
    ],
  },
];

describe('patrol answers', () => {
  it('a draft contains all answers about areas, a submission only the failed ones', async () => {
    const { kind, groups } = await open({ patrolType: 'AREA' }, areaRows(text('玻璃碎', `${A},${B}`)));
    const ids = { patrolAreaId: 2, areaId: 8 };
    const broken = { description: '玻璃碎', images: `${A},${B}`, audio: 'a' };
    // An area without items gets an empty item id. The remark on the passed item keeps its text
    // but loses its audio, although the stored row has both.
    expect(kind.draftAnswers(groups)).toEqual([
      {
        patrolAreaId: 1,
        patrolAreaItemId: '',
        areaId: 7,
        passed: 1,
        description: '',
        images: '',
        audio: '',
        audioLength: '',
      },
      { ...ids, patrolAreaItemId: 2, ...broken, audioLength: '05', passed: 0 },
      { ...ids, patrolAreaItemId: 3, description: '刚换过', images: '', audio: '', audioLength: '', passed: 1 },
    ]);
    // Only the failed item is left. Its contact phone is the second argument of
    // `submittedAnswers`.
    expect(kind.submittedAnswers(groups, '138')).toEqual([
      { ...ids, patrolAreaItemId: 2, ...broken, video: '', state: 'CREATED', contactPhone: '138' },
    ]);
  });

  it('a submission contains the failed devices, and the draft saved before it the passed ones', async () => {
    const device = [{ id: 'e', name: '灭火器', areaId: '7', areaName: '门卫室', groupName: '' }];
    // The second device has a null description, which must become an empty text while its image is
    // kept.
    const { kind, groups } = await open({ patrolType: 'DEVICE', device }, [
      { id: 1, itemId: 11, code: 'MH-1', passed: false, repairText: text('没压力') },
      { id: 2, itemId: 12, code: 'MH-2', passed: true, repairText: '{"description":null,"images":"a.jpg"}' },
    ]);
    // `toMatchObject` ignores further fields but still compares the length of the list, so this
    // also proves that the failed device is left out.
    expect(kind.answersToSaveFirst(groups)).toMatchObject([
      { patrolDeviceItemId: 2, passed: 1, description: '', images: 'a.jpg' },
    ]);
    // The row's `id` and `itemId` end up in different fields, and the area comes from the device
    // entry of the task.
    expect(kind.submittedAnswers(groups, '138')).toMatchObject([
      { patrolDeviceId: 'e', patrolDeviceItemId: 1, equipmentId: 11, areaId: '7', description: '没压力' },
    ]);
  });

  it.each([
    ['a missing list of devices counts as an empty one', [undefined, [{ id: 1 }]], [0, 1]],
    ['a task can’t be opened if all lists of devices are missing', [undefined, undefined], undefined],
  ])('%s', async (_, lists, counts) => {
    // The ids of the devices are their positions in `lists`, so each request gets its own list.
    const ask = (async (_: string, id: number) => ({ ok: true, data: lists[id] })) as unknown as Ask;
    const task = { patrolType: 'DEVICE', device: lists.map((_, id) => ({ id })) } as unknown as PatrolTask;
    const groups = await kindOf(task).load(ask, task);
    // Expects undefined and not false in the second case: loading succeeds there but has no data.
    expect(groups.ok && groups.data?.map(({ answers }) => answers.length)).toEqual(counts);
  });

  it('drafts and submissions contain all risk answers, as JSON text for each indicator', async () => {
    const item = { id: 1, name: '制度', accident: 'x', score: 5, level: 'y', measure: null };
    // Mixes both stored forms of an image, a plain address and an object with `url`, and stores
    // the areas as JSON text.
    const finding = { description: '缺', images: [A, { url: B }], areaId: '[{"id":"7","name":"操场"}]' };
    const { kind, groups } = await open({ patrolType: 'SECURITY' }, [
      {
        id: 'row',
        detail: JSON.stringify([
          { ...item, ...finding, point: '4.5' },
          { ...item, id: 2, point: '', description: null },
        ]),
      },
    ]);
    // `detail` is JSON text, so it is parsed to compare values and not their spelling.
    const detailOf = ([row]: Record<string, string>[]) => JSON.parse(row!['detail']!);
    const nothing = { description: '', audio: '', audioLength: '' };
    const found = { ...nothing, description: '缺' };
    // Drafts keep images and areas as lists. The fields of the item, even the null `measure`, are
    // passed through.
    expect(detailOf(kind.draftAnswers(groups))).toEqual([
      { ...item, point: '4.5', ...found, images: [A, B], areaId: [{ id: '7', name: '操场' }] },
      { ...item, id: 2, point: '', ...nothing, images: [], areaId: [] },
    ]);
    // Submissions join the same images with commas and reduce the areas to their ids, here "7".
    expect(detailOf(kind.submittedAnswers(groups, '138'))).toEqual([
      { ...item, point: '4.5', ...found, images: `${A},${B}`, areaId: '7', contactPhone: '138' },
      { ...item, id: 2, point: '', ...nothing, images: '', areaId: '', contactPhone: '138' },
    ]);
  });

  it('newer answers of other members replace only answers that the user hasn’t changed', async () => {
    const task = await open({ patrolType: 'AREA' }, areaRows());
    // Follows the order of `areaRows`: the area without items, then the two items.
    const [door, window, power] = task.answers;
    power!.judge(false);
    power!.finding()!.text.set('插座松动');
    // An empty remark isn't a change.
    door!.showRemark(true);
    // Marks both areas as failed. That fails the first one, which has no items, while the items
    // keep their own results.
    const newer = areaRows(text('玻璃碎')).map((area) => ({ ...area, passed: false }));
    task.merge((await open({ patrolType: 'AREA' }, newer)).groups);
    expect([door!.fails(), window!.finding()?.text(), power!.finding()?.text()]).toEqual([true, '玻璃碎', '插座松动']);
  });

  it.each([
    ['adds a problem to the user’s remark', '+', '+已检查', '-断了', '-已检查；断了'],
    ['adds a remark to the user’s problem', '+', '-断了', '+刚换过', '-断了；刚换过'],
    ['adds no remark that the user has replaced with a problem', '+刚换过', '-断了', '+刚换过', '-断了'],
    ['keeps two problems', '+', '-断了', '-晃动', '-断了；晃动'],
    ['keeps the user’s correction and a new problem', '-断了', '-裂了', '-断了；晃动', '-裂了；晃动'],
    ['restores a removed problem if it has news', '-断了', '+', '-断了；晃动', '-断了；晃动'],
    ['removes a problem without news', '-断了', '+', '-断了', '+'],
  ])('if two members change one answer, `merge` %s', (_, original, mine, newer, merged) => {
    // Cases are written as a sign and a text: "+" for passed, "-" for failed. "-断了" is a failed
    // answer with that finding, and "+" a passed one without a remark.
    const subject = { id: '1', name: '', fields: {} };
    const read = (text: string) => new Answer(subject, { passed: text[0] === '+', finding: { text: text.slice(1) } });
    const write = (answer: Answer) => `${answer.fails() ? '-' : '+'}${answer.currentFinding()?.text() ?? ''}`;
    const answer = read(original);
    // Applies the user's version on top of the original, so that `merge` can tell the user's
    // change from the other member's. From "-断了", the user's "-裂了" and the newer "-断了；晃动" give
    // "-裂了；晃动": only the added part is taken over.
    answer.copyFrom(read(mine));
    answer.merge(read(newer));
    expect(write(answer)).toBe(merged);
    // Saving again changes nothing.
    answer.merge(read(merged));
    expect(write(answer)).toBe(merged);
  });

  it('`merge` ignores the user’s own earlier draft, but not another member’s answer', async () => {
    const task = await open({ patrolType: 'AREA' }, areaRows());
    const window = task.answers[1]!;
    window.judge(false);
    window.finding()!.text.set('玻璃碎');
    // Must come before the answer is judged again, because it records the state that the service
    // will return as the user's own draft.
    window.rememberDraft();
    window.judge(true);
    // The stored answer equals the remembered draft, so it's no news, and the user's later change
    // to passed stays.
    task.merge((await open({ patrolType: 'AREA' }, areaRows(text('玻璃碎')))).groups);
    expect(window.fails()).toBe(false);
    // This text differs from the draft, so it must come from somebody else and replaces the user's
    // result.
    task.merge((await open({ patrolType: 'AREA' }, areaRows(text('把手松动')))).groups);
    expect(window.finding()?.text()).toBe('把手松动');
  });
});
