/*
 * Runs the list helpers against three small rows and checks which ids come back and in which
 * order. Filters and sorting go through `select`, while paging goes through `search`, which counts
 * pages from 0, and `paged`, which counts from 1. The last test covers how the cipher treats its
 * key.
 */
import { describe, expect, it } from 'vitest';
import { decrypt, encrypt } from './cipher.ts';
import { paged, search, select, type SearchQuery } from './query.ts';

/**
 * As text, the update times descend as 9, 30, 100, but by value as 100, 30, 9, so the two orders
 * give different ids. Row 3 has a null creator, which a nested field name must pass through
 * without failing.
 */
const ROWS = [
  { id: 1, name: '消火栓被遮挡', state: 'CREATED', updateTime: 30, creator: { id: 'a' } },
  { id: 2, name: '路灯不亮', state: 'ASSIGNED', updateTime: 100, creator: { id: 'b' } },
  { id: 3, name: '消防门上锁', state: 'CREATED', updateTime: 9, creator: null },
];

describe('lists', () => {
  it.each<[string, SearchQuery, number[]]>([
    ['sorts numbers by value, not as text', { sort: 'updateTime DESC' }, [2, 1, 3]],
    ['sorts by a second field', { sort: 'state ASC, updateTime ASC' }, [2, 3, 1]],
    ['= compares a nested field', { filters: [{ name: 'creator.id', op: '=', value: 'a' }] }, [1]],
    ['"in" accepts a list', { filters: [{ name: 'state', op: 'in', value: ['CREATED', 'RESOLVED'] }] }, [1, 3]],
    ['"in" accepts a text with commas', { filters: [{ name: 'state', op: 'in', value: 'ASSIGNED,RESOLVED' }] }, [2]],
    ['* with an empty text matches all rows', { filters: [{ name: 'name', op: '*', value: '' }] }, [1, 2, 3]],
    ['<> excludes a value', { filters: [{ name: 'state', op: '<>', value: 'CREATED' }] }, [2]],
    [
      '>= and <= compare numbers, also if they are sent as text',
      {
        filters: [
          { name: 'updateTime', op: '>=', value: 30 },
          { name: 'updateTime', op: '<=', value: '99' },
        ],
      },
      [1],
    ],
    [
      'ignores filters without a value',
      {
        filters: [
          { name: 'state', value: null },
          { name: 'id', value: '' },
        ],
      },
      [1, 2, 3],
    ],
  ])('%s', (_, query, ids) => {
    expect(select(ROWS, query).map(({ id }) => id)).toEqual(ids);
  });

  it('returns one page of the rows, and the total number of rows', () => {
    expect(search(ROWS, { page: 1, size: 2 })).toMatchObject({ total: 3, rows: [{ id: 3 }] });
    // Page 2 here is page 1 above: both slices start at index 2, which leaves only row 3.
    expect(paged(ROWS, { page: '2', size: '2' })).toMatchObject({ current: 2, pages: 2, records: [{ id: 3 }] });
  });

  it('refuses to guess a missing page', () => {
    expect(() => search(ROWS, { size: 20 })).toThrow('缺少页码');
    // A size of 1 is the exception that may omit the page, as only the total matters.
    expect(search(ROWS, { size: 1 }).total).toBe(3);
    for (const page of [undefined, 0]) expect(() => paged(ROWS, { page })).toThrow('页码不正确');
  });
});

it('encryption uses only the first eight characters of the key', () => {
  const key = '0123456789abcdef0123456789abcdef';
  // Both keys start with 01234567 and differ after that.
  expect(decrypt(encrypt({ 姓名: '林晓燕' }, key), '01234567ffffffffffffffffffffffff')).toEqual({ 姓名: '林晓燕' });
  expect(() => decrypt(encrypt({}, key), 'ffffffffffffffffffffffffffffffff')).toThrow();
});
