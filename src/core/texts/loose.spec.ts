import { looseList } from './loose';

it.each<[unknown, unknown[]]>([
  [['a'], ['a']],
  ['["a","b"]', ['a', 'b']],
  ['area-1,area-2', ['area-1', 'area-2']],
  ['http://x/a,b.jpg,http://x/c.jpg', ['http://x/a,b.jpg', 'http://x/c.jpg']],
  ['["a"', []],
  ['', []],
  [null, []],
])('a list arrives as %j', (value, list) => expect(looseList(value)).toEqual(list));
