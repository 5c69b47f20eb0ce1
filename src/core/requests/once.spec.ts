import type { Reply } from './api.service';
import { asGone } from './once';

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
