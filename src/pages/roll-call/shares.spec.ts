/*
 * Checks `sharesOf` and `percent` together on rounding, empty data and more calls than pupils.
 * Each row gives the inputs, the five expected percentages and the expected count of the last
 * share.
 */
import { percent, sharesOf } from './shares';

const sums = (normal_count: number, leave_sick = 0, leave_personal = 0, absence_count = 0) => ({
  normal_count,
  leave_sick,
  leave_personal,
  absence_count,
  total_count: normal_count + leave_sick + leave_personal + absence_count,
});

describe('the shares add up to 100%', () => {
  // For three equal thirds, 3333 three times makes 9999, so the last share gets the missing 1. For
  // 3, 1, 1 and 1 of 6, 5000 + 3 * 1667 makes 10001, so the largest share drops to 4999.
  it.each([
    ['only morning rolls were called', 40, [sums(40)], 0, ['50.00%', '0.00%', '0.00%', '0.00%', '50.00%'], 40],
    ['no roll was called all day', 40, [], 0, ['0.00%', '0.00%', '0.00%', '0.00%', '100.00%'], 80],
    ['the school has no pupils', 0, [], 1, ['0.00%', '0.00%', '0.00%', '0.00%', '100.00%'], 0],
    ['rounding down loses 0.01%', 3, [sums(1, 1, 1)], 1, ['33.33%', '33.33%', '33.33%', '0.00%', '0.01%'], 0],
    ['more pupils were called than enrolled', 8, [sums(9, 1)], 1, ['90.00%', '10.00%', '0.00%', '0.00%', '0.00%'], 0],
    ['rounding up adds 0.01%', 6, [sums(3, 1, 1, 1)], 1, ['49.99%', '16.67%', '16.67%', '16.67%', '0.00%'], 0],
  ] as const)('when %s', (_, count, result, half, expected, uncalled) => {
    const shares = sharesOf({ count, result: [...result] }, half);
    expect(shares.map(({ basisPoints }) => percent(basisPoints))).toEqual(expected);
    expect(shares.at(-1)?.count).toBe(uncalled);
    expect(shares.reduce((sum, { basisPoints }) => sum + basisPoints, 0)).toBe(10_000);
  });
});
