import { toJson } from './nulls';
import { parseJsonList, parseList, parseRecord } from './loose';

it.each<[unknown, unknown[], unknown[]?]>([
  [['a'], ['a']],
  ['["a","b"]', ['a', 'b']],
  ['area-1,area-2', ['area-1', 'area-2'], []],
  ['http://x/a,b.jpg,http://x/c.jpg', ['http://x/a,b.jpg', 'http://x/c.jpg'], []],
  ['["a"', []],
  ['[null,{"id":1}]', [{ id: 1 }]],
  ['null', []],
  ['', []],
  [null, []],
])('reads a list from %j', (value, list, json = list) => {
  expect(parseList(value)).toEqual(list);
  expect(parseJsonList(value)).toEqual(json);
});

it('removes null fields from a parsed record and restores them in its JSON', () => {
  const record = parseRecord<{ text: string }>('{"id":1,"text":null}');
  const { text = '' } = record;
  expect(text).toBe('');
  expect(toJson({ ...record, more: [record] })).toBe('{"text":null,"id":1,"more":[{"text":null,"id":1}]}');
});
