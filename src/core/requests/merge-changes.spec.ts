/*
 * Writes records as short texts, runs `mergeChanges` and turns the merged map back into text, so a
 * row checks the order of the entries too.
 */
import { mergeChanges } from './merge-changes';

/** Reads "a1 b2" as the entries a and b with the values 1 and 2. */
const entries = (text: string) => new Map(text.split(' ').flatMap((one) => (one ? [[one[0]!, one[1]!] as const] : [])));

// After the title come `original`, `mine`, `now`, `sentVersions` and the result. In the last row
// the stored b1 equals the first sent version, so it counts as the user's own and goes, because
// `mine` has no b. c1 is only in `mine` and is added.
it.each([
  ['keeps entries added by a colleague and by the user', 'a1', 'a1 b1', 'a1 c1', [], 'a1 b1 c1'],
  ['removes entries removed by a colleague or by the user', 'a1 b1 c1', 'a1 b1', 'b1 c1', [], 'b1'],
  ['prefers the user’s change if a colleague changed the same entry', 'a1 b1', 'a2 b1', 'a3 b3', [], 'a2 b3'],
  ['keeps the entries of a lost attempt and of a colleague', 'a1', 'a1 b1', 'a1 b1 c1', ['a1 b1'], 'a1 b1 c1'],
  ['removes an entry that the user sent in a lost attempt and then removed', 'a1', 'a1', 'a1 b1', ['a1 b1'], 'a1'],
  [
    'restores an entry that the user removed in a lost attempt and then restored',
    'a1 b1',
    'a1 b1',
    'a1',
    ['a1'],
    'a1 b1',
  ],
  [
    'replaces the entry of the first lost attempt with the entry of the second',
    'a1',
    'a1 c1',
    'a1 b1',
    ['a1 b1', 'a1 c1'],
    'a1 c1',
  ],
])('merging changes %s', (_, original, mine, now, sentVersions, result) => {
  const merged = mergeChanges(entries(now), {
    original: entries(original),
    mine: entries(mine),
    sentVersions: sentVersions.map(entries),
  });
  expect([...merged].map((entry) => entry.join('')).join(' ')).toBe(result);
});
