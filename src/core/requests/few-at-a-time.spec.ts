/*
 * Checks `fewAtATime` with a fake `ask` that records the order of the calls and how many overlap.
 */
import { fewAtATime } from './few-at-a-time';

it('asks for `atOnce` items at a time, keeps their order, and stops when `wanted` is false', async () => {
  const asked: number[] = [];
  let running = 0;
  let maxRunning = 0;
  const ask = async (item: number) => {
    asked.push(item);
    maxRunning = Math.max(maxRunning, ++running);
    // The first requests take the longest.
    await new Promise((resolve) => setTimeout(resolve, 10 - item));
    running--;
    return item * 2;
  };
  const items = [1, 2, 3, 4, 5, 6, 7, 8];
  expect(await fewAtATime(items, ask, { atOnce: 3 })).toEqual([2, 4, 6, 8, 10, 12, 14, 16]);
  expect(maxRunning).toBe(3);
  asked.length = 0;
  // `ask` records an item before its first `await`, so the fifth call already makes `wanted` false
  // for whichever worker comes next.
  await fewAtATime(items, ask, { atOnce: 3, wanted: () => asked.length < 5 });
  expect(asked).toEqual([1, 2, 3, 4, 5]);
});
