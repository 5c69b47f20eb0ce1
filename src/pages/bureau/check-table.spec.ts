/*
 * Tests how a table stores, checks, merges, sends and corrects answers, using small tables built
 * from a few shared options. The helpers turn options into parts and parts into a `CheckTable`;
 * the tests then answer entries as a user would and compare `result`, `check`, `answers` or
 * `hasChanges`. The merge tests call `merge` with a second version of the same items, which plays
 * the stored state. Their steps build on each other, so the order within a test matters.
 */
import type { CheckItemOption } from './check-entry';
import { CheckTable, type CheckItem } from './check-table';

/**
 * Choosing 1 passes and choosing 3 fails.
 */
const options = JSON.stringify([{ id: 1 }, { id: 3, unPassed: true }]);
const choice: CheckItemOption = { id: 'choice', type: 'RADIO', reportType: 'DANGER', options };
/**
 * The full score is given as text, but entering the number 5 has to count as full. 4.5 is below it
 * and fails.
 */
const score: CheckItemOption = { id: 'score', type: 'POINT', reportType: 'DANGER', point: '5' };
/**
 * Without a `reportType`, this option can fail without raising a danger.
 */
const text: CheckItemOption = { id: 'text', type: 'TEXT' };
const fields: CheckItemOption = { id: 'fields', type: 'TEXT', textOptions: [{ id: 1 }, { id: 2 }] };
/**
 * Has no `result`, so each test adds the one it needs.
 */
const saved = { passed: 0, areaId: 'gate', reportDetail: '门锁坏了', reportImgs: 'http://a/1.jpg,http://a/2.jpg' };

/**
 * Only the area `gate` has a name here. A test below relies on `gone` being unknown.
 */
const tableOf = (items: CheckItem[], mayReportDanger = true) =>
  CheckTable.of(items, { mayReportDanger, areaNames: () => new Map([['gate', '校门']]) });
const part = (...itemOptions: CheckItemOption[]): CheckItem => ({ id: 'part', isSelfCheck: 'NO', itemOptions });
/**
 * If `mayReportDanger` is left out, `undefined` is passed on and the default of `tableOf`, `true`,
 * applies.
 */
const only = (option: CheckItemOption, mayReportDanger?: boolean) => {
  const table = tableOf([part(option)], mayReportDanger);
  return { table, entry: table.entries[0]! };
};

describe('an entry', () => {
  it.each([
    ['a good choice', choice, (entry) => entry.choose(1), { result: 1, passed: '1' }, false],
    ['a bad choice', choice, (entry) => entry.choose(3), { result: 3, passed: '0' }, true],
    ['the full score', score, (entry) => entry.enterScore(5), { result: 5, passed: '1' }, false],
    ['a lower score', score, (entry) => entry.enterScore('4.5'), { result: '4.5', passed: '0' }, true],
    ['a text that fails', text, (entry) => entry.setPassed(false), { result: '', passed: '0' }, false],
  ] as [string, CheckItemOption, (entry: CheckTable['entries'][0]) => void, object, boolean][])(
    'stores the result of %s',
    (_, option, answer, result, raises) => {
      const { table, entry } = only(option);
      answer(entry);
      expect(entry.result()).toMatchObject(result);
      expect(!!entry.danger()).toBe(raises);
      // A failed answer has to count once in `unPassedNum`, whether or not it raises a danger.
      expect(table.answers().unPassedNum).toBe('passed' in result && result.passed === '0' ? 1 : 0);
      // The same answer in a table without the right to report must not raise a danger, even if it
      // fails.
      const without = only(option, false).entry;
      answer(without);
      expect(without.danger()).toBeUndefined();
    },
  );

  it('is incomplete while a new score is typed, but keeps its danger', () => {
    const { table, entry } = only(score);
    entry.enterScore(2);
    entry.danger()!.text.set('积水');
    // Neither text is a score yet. The entry keeps the failed state and the danger of the earlier
    // 2, but it counts as incomplete instead of failed.
    for (const typed of ['', '.']) {
      entry.enterScore(typed);
      expect(entry.result()).toMatchObject({ result: '', passed: '0', reportDetail: '积水' });
      expect(table.answers().unPassedNum).toBe(0);
      expect(table.check()).toBe('请填写完成后再提交内容');
    }
  });
});

describe('a saved answer', () => {
  it('is found by its id, whether that is a number or a text', () => {
    // The id is the text '2' here but the number 2 in the option. Field 1 has no saved value, so
    // the result fills it with an empty text.
    const texts = JSON.stringify([{ id: '2', value: '王' }]);
    const [chosen, filled] = tableOf([
      part({ ...choice, checkResult: { result: '3', passed: 0 } }, { ...fields, checkResult: { result: texts } }),
    ]).entries;
    expect(chosen!.value()).toBe(3);
    expect(filled!.result()).toMatchObject({ result: '[{"id":1,"value":""},{"id":2,"value":"王"}]', passed: 1 });
  });

  // None of these values yields a list of fields, so the saved text must come back unchanged
  // instead of being read as JSON.
  it.each(['null', '', 'a,b'])('stays a single text if `textOptions` is %j', (textOptions) => {
    const { entry } = only({ ...text, textOptions, checkResult: { result: '王', passed: 1 } });
    expect(entry.result()).toMatchObject({ result: '王', passed: 1 });
  });

  it.each([true, false])('keeps its danger until the entry passes (right to report dangers: %s)', (mayReportDanger) => {
    // The area is not among the known names, but its id must survive reading and sending.
    const { table, entry } = only({ ...choice, checkResult: { ...saved, result: 3, areaId: 'gone' } }, mayReportDanger);
    expect(entry.result()).toEqual({
      itemOptionId: 'choice',
      result: 3,
      ...saved,
      areaId: 'gone',
      reportAudio: null,
      reportAudioTime: '',
    });
    expect(table.check()).toBeUndefined();
    entry.choose(1);
    // Passing clears the danger with empty texts, so `reportAudio` changes from null to ''.
    expect(entry.result()).toMatchObject({ areaId: '', reportDetail: '', reportImgs: '', reportAudio: '' });
  });

  it('needs a complete danger if the user may report dangers', () => {
    // The danger has a description but no area. That blocks the submission only for a user who
    // could fill it in.
    const incomplete = { ...choice, checkResult: { result: 3, passed: 0, reportDetail: '门锁坏了' } };
    expect(only(incomplete, true).table.check()).toBe('请选择隐患区域');
    expect(only(incomplete, false).table.check()).toBeUndefined();
  });
});

it('answers count as saved even if stored in other formats', () => {
  const table = tableOf([part(choice, text)]);
  const [chosen, written] = table.entries;
  chosen!.choose(3);
  chosen!.danger()!.text.set('门锁坏了');
  // The trailing space must not count as a change, because texts are trimmed before they are
  // compared.
  written!.value.set('无 ');
  // Differs from the user's answers only in form: '3' for 3, 0 for '0', and '' or a missing field
  // for an empty one.
  const stored = part(
    { ...choice, checkResult: { result: '3', passed: 0, reportDetail: '门锁坏了', reportAudio: '' } },
    { ...text, checkResult: { result: '无', passed: 1 } },
  );
  table.merge([stored]);
  expect(table.hasChanges()).toBe(false);
  chosen!.danger()!.text.set('门锁换了');
  expect(table.hasChanges()).toBe(true);
});

it('merging adds the answers of colleagues, but keeps what the user has changed, even after a lost reply', async () => {
  // Builds the stored state: the chosen option, the score and the note of the part.
  const stored = (chosen: number, point?: number, note?: string): CheckItem[] => [
    { ...part({ ...choice, checkResult: { result: chosen } }, { ...score, checkResult: { result: point } }), note },
  ];
  const table = tableOf(stored(1));
  const [chosen, scored] = table.entries;
  chosen!.choose(3);
  // The user changed the choice from 1 to 3 while the stored one stayed 1, so 3 is kept. The score
  // and the note were untouched, so the stored 5 and the note are taken over.
  table.merge(stored(1, 5, '已自查'));
  expect([chosen!.value(), scored!.value(), table.parts[0]!.note()]).toEqual([3, 5, '已自查']);

  // The reply fails, so the table keeps its old saved state but remembers that 3 and 5 were sent.
  await table.send(() => Promise.resolve({ ok: false, refused: false, status: 0, message: '' }));
  chosen!.choose(1);
  // The stored 3 equals what was sent, so it is the user's own earlier answer and must not replace
  // the newer 1. The score of 4 differs from the 5 that was sent and is taken over. The choice of
  // 1 still differs from the stored 3, so there are changes to send.
  table.merge(stored(3, 4, '已自查'));
  expect([chosen!.value(), scored!.value(), table.hasChanges()]).toEqual([1, 4, true]);
});

it('merging keeps the danger and the note of a colleague, unless the user has read and removed them', async () => {
  const stored = (note: string, checkResult?: object) => [{ ...part({ ...choice, checkResult }), note }];
  const danger = { ...saved, result: 3 };
  const table = tableOf(stored(''));
  const [entry] = table.entries;
  const merge = (...now: Parameters<typeof stored>) => {
    table.merge(stored(...now));
    return [entry!.result()?.reportDetail, entry!.result()?.reportImgs, table.parts[0]!.note()];
  };
  entry!.choose(1);
  table.parts[0]!.note.set('已自查');
  // Both sides answered the entry, so the colleague's danger is added although the user had chosen
  // a passing answer. The two notes are joined.
  expect(merge('门锁坏了', danger)).toEqual(['门锁坏了', saved.reportImgs, '已自查；门锁坏了']);
  entry!.danger()!.text.set('门锁换了');
  const newer = { ...danger, reportDetail: '门锁坏了；灯不亮', reportImgs: `${saved.reportImgs},http://a/3.jpg` };
  // Only what is new to the user is added: the second sentence and the third image. The second
  // round proves that merging the same state again doesn't add them twice.
  for (let times = 0; times < 2; times++)
    expect(merge('门锁坏了', newer)).toEqual(['门锁换了；灯不亮', newer.reportImgs, '已自查；门锁坏了']);

  await table.send(() => Promise.resolve({ ok: false, refused: false, status: 0, message: '' }));
  entry!.choose(1);
  // The stored danger is the one that was sent, so the user had seen it before choosing 1. The
  // removal therefore stands.
  expect(merge('已自查；门锁坏了', { ...newer, reportDetail: '门锁换了；灯不亮' })[0]).toBe('');
});

it('a table is checked from top to bottom, and sent without its empty parts', () => {
  // Part `a` has three levels and, without `isSelfCheck`, needs a note. Part `d` ends up without
  // entries, so the score of the last part is `entries[1]`.
  const table = tableOf([
    { id: 'a', code: 'A', items: [{ id: 'b', name: 'B', items: [{ id: 'c', name: 'C', itemOptions: [choice] }] }] },
    // An empty `items` list hides the entries in `itemOptions`.
    { id: 'd', isSelfCheck: 'NO', items: [], itemOptions: [choice] },
    part(score),
  ]);
  expect(table.parts[0]!.groups.map(({ title }) => title)).toEqual(['B / C']);
  expect(table.answers()).toEqual({ unPassedNum: 0, checkItems: [] });
  expect(table.check()).toBe('请填写完成后再提交内容');
  table.entries[0]!.choose(3);
  expect(table.check()).toBe('请填写隐患描述');
  table.entries[0]!.choose(1);
  // The entry is now complete, so the missing note of the first part is the next problem, ahead of
  // the unanswered score further down.
  expect(table.check()).toBe('请填写完成后再提交内容');
  table.scrollToProblem();
  expect(table.scrollTarget()).toBe(table.parts[0]);
  table.parts[0]!.note.set('已自查');
  // `scrollToProblem` uses what the last `check` found, so the check has to run again after the
  // note is filled in.
  table.check();
  table.scrollToProblem();
  expect(table.scrollTarget()).toBe(table.entries[1]);
  expect(table.answers().checkItems).toMatchObject([{ checkItemId1: 'a', checkItemCode1: 'A', note: '已自查' }]);
});

it('corrections of failed entries change the table only when they are applied', () => {
  const table = tableOf([part(choice, score)]);
  table.entries[0]!.choose(3);
  table.entries[0]!.danger()!.text.set('门锁坏了');
  const before = table.answers();
  // The score is unanswered rather than failed, so only the choice is copied.
  const copy = table.copyFailed();
  expect(copy.entries).toHaveLength(1);
  copy.entries[0]!.danger()!.text.set('门锁换了');
  copy.parts[0]!.note.set('已整改');
  expect(table.answers()).toEqual(before);
  table.apply(copy);
  expect(table.answers().checkItems[0]).toMatchObject({ note: '已整改', checkResults: [{ reportDetail: '门锁换了' }] });
});
