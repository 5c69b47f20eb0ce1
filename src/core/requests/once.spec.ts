import type { Reply } from './api.service';
import { LostTries, asGone, madeSince } from './once';

const found: Reply<object> = { ok: true, data: {} };
const refused: Reply<never> = { ok: false, refused: true, status: 1001, message: '' };

test.each([
  ['is told of no more', refused, found, { ok: true }],
  ['is still there', found, found, undefined],
  ['can’t be read, nor can others', refused, refused, { ok: false }],
])('a record that %s', async (_, record, others, answer) => {
  const gone = await asGone(Promise.resolve(record), Promise.resolve(others));
  expect(gone && { ok: gone.ok }).toEqual(answer);
});

const lost: Reply<never> = { ok: false, refused: false, status: 0, message: '网络连接失败，请重试' };

test.each([
  { case: 'has arrived', found, form: 'a', asks: 0, sends: 1 },
  { case: 'has not arrived', form: 'a', asks: 0, sends: 2 },
  { case: 'has not arrived, and the form has changed', form: 'b', asks: 0, sends: 2 },
  { case: 'has arrived, and the form has changed', found, form: 'b', asks: 1, sends: 2 },
  { case: 'may not be looked for', found: refused, form: 'a', asks: 1, sends: 2 },
])('sends again only what $case, and asks only with a reason', async ({ found, form, asks, sends }) => {
  const ask = vi.fn(async () => true);
  const send = vi
    .fn<() => Promise<Reply<object>>>()
    .mockResolvedValueOnce(lost)
    .mockResolvedValue({ ok: true, data: {} });
  const tries = new LostTries();
  for (const entered of ['a', form]) await tries.bring({ entered, send, find: async () => found }, ask);
  expect([ask.mock.calls.length, send.mock.calls.length]).toEqual([asks, sends]);
});

test.each([
  ['no list tells of the record', undefined],
  ['the user may not read the list', async () => refused],
])('if %s, only an attempt that was lost online leads to a question', async (_, find) => {
  const ask = vi.fn(async () => true);
  const tries = new LostTries();
  const bring = async (onLine: boolean) => {
    vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(onLine);
    await tries.bring({ entered: 'a', send: async () => lost, find }, ask);
    return ask.mock.calls.length;
  };
  expect([await bring(false), await bring(true), await bring(false), await bring(true)]).toEqual([0, 0, 1, 2]);
});

test('whoever has left before the question can be asked hears how the last attempt failed', async () => {
  const tries = new LostTries();
  const bring = () => tries.bring({ send: async () => lost }, async () => undefined);
  await bring();
  expect(await bring()).toBe(lost);
});

test('a record that the service dates a few seconds before the lost attempt is found', async () => {
  const record = { createTime: Date.now() - 5000 };
  const attempt = { at: Date.now(), tried: ['a'], failure: lost, wasOnline: true } as const;
  const reply = await madeSince(Promise.resolve({ ok: true, data: [record] }), attempt, () => true);
  expect(reply).toEqual({ ok: true, data: record });
});
