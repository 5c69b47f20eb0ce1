/*
 * Writes the records as short texts, runs `changesOn` and turns the result back into text, so a
 * row checks the order of the entries as well as their values.
 */
import { changesOn } from './changes';

/** "a1 b2" are two entries, a and b, with what they say. */
const entries = (text: string) => new Map(text.split(' ').flatMap((one) => (one ? [[one[0]!, one[1]!] as const] : [])));

// After the title come `read`, `mine`, `now`, `tried` and the result. In the third row the user
// left b at 1, so the stored b3 wins.
it.each([
  ['a colleague’s entry stays beside the user’s', 'a1', 'a1 b1', 'a1 c1', [], 'a1 b1 c1'],
  ['what a colleague took out stays out, what the user took out goes', 'a1 b1 c1', 'a1 b1', 'b1 c1', [], 'b1'],
  ['the user’s own change counts, where both made one', 'a1 b1', 'a2 b1', 'a3 b3', [], 'a2 b3'],
  ['a lost try that arrived isn’t doubled', 'a1', 'a1 b1', 'a1 b1 c1', ['a1 b1'], 'a1 b1 c1'],
  ['what it added and the user has undone since goes', 'a1', 'a1', 'a1 b1', ['a1 b1'], 'a1'],
  ['what it took out and the user has put back returns', 'a1 b1', 'a1 b1', 'a1', ['a1'], 'a1 b1'],
  ['of two lost tries the first arrived', 'a1', 'a1 c1', 'a1 b1', ['a1 b1', 'a1 c1'], 'a1 c1'],
])('%s', (_, read, mine, now, tried, result) => {
  const applied = changesOn(entries(now), { read: entries(read), mine: entries(mine), tried: tried.map(entries) });
  expect([...applied].map((one) => one.join('')).join(' ')).toBe(result);
});
