/*
 * Checks what happens after a request whose reply was lost. `LostAttempts` may look up the effect
 * with `find`, ask the user or send again, and the tests count the questions and the sends. Calls
 * that belong together share one `LostAttempts`, because a later call depends on what the earlier
 * ones left behind. The remaining tests cover the helpers that compare stored records with what
 * was sent or deleted.
 */
import type { Reply } from './api.service';
import { LostAttempts, findDeleted, findCreated, hasSameValues, type LostAttempt } from './once';

const found: Reply<object> = { ok: true, data: {} };
const refused: Reply<never> = { ok: false, refused: true, status: 1001, message: '' };

// A refused record alone proves nothing, since the service may be refusing everything. It counts
// as deleted only if the other records can still be read.
test.each([
  ['counts as deleted if its service returns only other records', refused, found, { ok: true }],
  ['doesn’t count as deleted if its service returns it', found, found, undefined],
  ['doesn’t count as deleted if its service refuses all records', refused, refused, { ok: false }],
])('a record %s', async (_, record, others, answer) => {
  const gone = await findDeleted(Promise.resolve(record), Promise.resolve(others));
  expect(gone && { ok: gone.ok }).toEqual(answer);
});

/**
 * Unlike `refused`, this is no answer from a service, so it stays open whether the request took
 * effect.
 */
const lost: Reply<never> = { ok: false, refused: false, status: 0, message: '网络连接失败，请重试' };

// After the title come the answer of `find`, the second form, the questions and the sends. The
// first send is always lost, so one send in total means that the second call sent nothing.
test.each([
  ['a lost attempt that took effect isn’t sent again', found, 'a', 0, 1],
  ['a lost attempt without effect is sent again', undefined, 'a', 0, 2],
  ['a changed form is sent if the lost attempt had no effect', undefined, 'b', 0, 2],
  ['a changed form is sent after a question if the lost attempt took effect', found, 'b', 1, 2],
  ['a lost attempt that can’t be looked up is sent again after a question', refused, 'a', 1, 2],
])('%s', async (_, found, form, asks, sends) => {
  const ask = vi.fn(async () => true);
  const send = vi
    .fn<() => Promise<Reply<object>>>()
    .mockResolvedValueOnce(lost)
    .mockResolvedValue({ ok: true, data: {} });
  const attempts = new LostAttempts();
  for (const content of ['a', form]) await attempts.sendOnce({ content, send, find: async () => found }, ask);
  expect([ask.mock.calls.length, send.mock.calls.length]).toEqual([asks, sends]);
});

test.each([
  ['there is no `find`', undefined],
  ['the service refuses `find`', async () => refused],
])('if %s, the user is asked only after an attempt that was online', async (_, find) => {
  const ask = vi.fn(async () => true);
  const attempts = new LostAttempts();
  const attempt = async (onLine: boolean) => {
    vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(onLine);
    await attempts.sendOnce({ content: 'a', send: async () => lost, find }, ask);
    return ask.mock.calls.length;
  };
  // The counts add up over the four calls. The second call asks nothing, because the first was
  // offline. The fourth asks although the third was offline, because the online second attempt is
  // still in doubt.
  expect([await attempt(false), await attempt(true), await attempt(false), await attempt(true)]).toEqual([0, 0, 1, 2]);
});

test('if the user leaves the page before answering the question, the second attempt returns the first failure', async () => {
  const attempts = new LostAttempts();
  const attempt = () => attempts.sendOnce({ send: async () => lost }, async () => undefined);
  await attempt();
  expect(await attempt()).toBe(lost);
});

// All replies are lost. "a1" and "a2" differ only in a field that `find` doesn't compare.
test.each([
  ['stored, changed and then restored', ['a1 stored', 'b1', 'a1'], ['a1'], 1],
  ['changed, stored and then restored', ['a1', 'a2 stored', 'a1 stored'], ['a2', 'a1'], 1],
  ['changed and then stored', ['a1', 'a2 stored', 'a2'], ['a2'], 0],
  ['stored, changed and then sent twice', ['a1 stored', 'a2', 'a2 stored'], ['a1', 'a2'], 2],
  ['stored, changed and stored again', ['a1 stored', 'b1 stored', 'b1'], ['a1', 'b1'], 1],
])('a form that was %s is neither lost nor stored twice', async (_, attempts, expected, asks) => {
  const stored: string[] = [];
  const ask = vi.fn(async () => true);
  const lostAttempts = new LostAttempts();
  for (const attempt of attempts) {
    const [content = '', isStored] = attempt.split(' ');
    const send = async () => {
      if (isStored) stored.push(content);
      return lost;
    };
    const find = async ({ contents: [sent] }: LostAttempt<string>): Promise<Reply<string> | undefined> => {
      // Compares only the letter, so a stored a1 is also found for a2, and the returned text shows
      // the difference. In the fourth row only a1 is stored when each a2 is attempted, so both
      // attempts ask first.
      const data = stored.findLast((one) => one[0] === sent[0]);
      return data ? { ok: true, data } : undefined;
    };
    await lostAttempts.sendOnce({ content, send, find }, ask);
  }
  expect(stored).toEqual(expected);
  expect(ask).toHaveBeenCalledTimes(asks);
});

// Times match despite a different format or precision. The last pair starts with the same time,
// but the text after it differs, so the time alone must not decide.
test.each([
  ['2027-01-02T08:00:00', '2027-01-02T08:00:00.123+08:00', true],
  [Date.parse('2027-01-02T08:00:00+08:00') / 1000, '2027-01-02 08:00', true],
  ['2027-01-02 08:00 (两名同学被推倒)', '2027-01-02 08:00 (有人抢零花钱)', false],
])('the stored value %s and the sent value %s are the same: %s', (stored, sent, isSame) => {
  expect(hasSameValues({ value: stored }, { value: sent }, ['value'])).toBe(isSame);
});

test('a created record is found even if the clock of the service is a few seconds slow', async () => {
  const record = { createTime: Date.now() - 5000 };
  const attempt = { sentAt: Date.now(), contents: ['a'], failure: lost, wasOnline: true } as const;
  // The matcher accepts every record, so only the creation time, five seconds before `sentAt`,
  // could rule this one out.
  const reply = await findCreated(Promise.resolve({ ok: true, data: [record] }), attempt, () => true);
  expect(reply).toEqual({ ok: true, data: record });
});
