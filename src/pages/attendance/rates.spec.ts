import { rateOf } from './rates';

it.each([
  [{ allNum: 50, normalNum: 45, lateNum: 2, earlyNum: 9 }, 1, '94%'],
  [{ allNum: 50, normalNum: 45, lateNum: 9, earlyNum: 2 }, 2, '94%'],
  [{ allNum: 36, leaveNum: 2, normalNum: 32 }, 0, '94.12%'],
  [{ allNum: 32, normalNum: 1 }, 1, '3.13%'],
  [{ allNum: 50, normalNum: 52 }, 1, '104%'],
  [{ allNum: 4, leaveNum: 4, normalNum: 1 }, 1, '0%'],
  [{}, undefined, '0%'],
])('for %o with `sort` %s, the rate is %s', (numbers, sort, rate) => expect(rateOf(numbers, sort)).toBe(rate));
