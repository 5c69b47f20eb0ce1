import { fewAtATime } from './few-at-a-time';

it('runs a few requests at a time, returns the answers in order, and stops when they aren’t wanted any more', async () => {
  const asked: number[] = [];
  let underWay = 0;
  let most = 0;
  const ask = async (one: number) => {
    asked.push(one);
    most = Math.max(most, ++underWay);
    // The first requests take the longest.
    await new Promise((resolve) => setTimeout(resolve, 10 - one));
    underWay--;
    return one * 2;
  };
  const all = [1, 2, 3, 4, 5, 6, 7, 8];
  expect(await fewAtATime(all, ask, { atOnce: 3 })).toEqual([2, 4, 6, 8, 10, 12, 14, 16]);
  expect(most).toBe(3);
  asked.length = 0;
  await fewAtATime(all, ask, { atOnce: 3, wanted: () => asked.length < 5 });
  expect(asked).toEqual([1, 2, 3, 4, 5]);
});
