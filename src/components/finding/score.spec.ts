/*
 * Checks what remains of a typed score and which number it counts as.
 */
import { parseScore, cleanTypedScore } from './score';

describe('scores', () => {
  it.each([
    ['12.345', '12.3', 12.3],
    ['0012', 12, 12],
    ['a1b..2.3', '1.2', 1.2],
    ['3.', '3.', 3],
    ['.55', '.5', 0.5],
    ['0', 0, 0],
    ['.', '.', NaN],
    ['分', '', NaN],
  ])('typing %j gives %j, with the value %d', (text, kept, counts) => {
    // `toBe` tells 12 from '12', and accepts NaN as equal to NaN.
    expect(cleanTypedScore(text)).toBe(kept);
    expect(parseScore(cleanTypedScore(text))).toBe(counts);
  });

  it.each([null, undefined, ''])('%j is no score', (none) => expect(parseScore(none)).toBeNaN());
});
