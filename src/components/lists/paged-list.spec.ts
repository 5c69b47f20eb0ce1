/*
 * Tests `pagedList` against small fake services whose rows can change between requests.
 * `TestBed.tick()` runs the effect that starts the first load, and the test then waits for the
 * reply before it calls `next`, `drop` or `reload`. Comparing the list with the rows that the
 * service still has reveals gaps, duplicates and deleted rows.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { expect, test } from 'vitest';
import { Page } from '../../core/navigation/page';
import { sameId } from '../../core/texts/texts';
import { pagedList } from './paged-list';

/**
 * A timer fires after the pending promise callbacks, so loads that wait for nothing else are
 * finished by then.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve));

function listOf<Q>(query: () => Q, load: Parameters<typeof pagedList<Q, { id: number }>>[1]) {
  TestBed.configureTestingModule({ providers: [{ provide: Page, useValue: { notificationTaps: signal(0) } }] });
  // `pagedList` calls `inject` and `effect`, which need an injection context. Pages are counted
  // from 1 here.
  return TestBed.runInInjectionContext(() => pagedList(query, load, 1));
}

// Two pages of 10 are loaded before the deletion. In the first case 17 rows remain: one full page
// is kept, and page 2 is loaded again in place of the other 7.
test.each([
  ['some rows', [0, 1, 12]],
  ['a whole page', [0, 1, 2, 3, 4, 5, 6, 7, 8, 9]],
  ['all loaded rows', Array.from({ length: 20 }, (_, index) => index)],
])('after deleting %s, the next pages follow without gaps or duplicates', async (_, deleted) => {
  let kept = Array.from({ length: 25 }, (_, id) => ({ id }));
  const load = async (_: unknown, page: number) => {
    const records = kept.slice((page - 1) * 10, page * 10).map((row) => ({ ...row }));
    return { ok: true as const, data: { records, current: page, pages: Math.ceil(kept.length / 10) } };
  };
  const list = listOf(() => 0, load);
  TestBed.tick();
  await settle();
  await list.next();
  expect(list.rows()).toHaveLength(20);

  // The service must lose the rows before `drop` is called, because `drop` sends a request at once
  // if no rows are left.
  kept = kept.filter(({ id }) => !deleted.includes(id));
  list.drop(({ id }) => deleted.includes(id));
  // Waits for that request, since `next` does nothing during a load.
  await settle();
  while (!list.complete()) await list.next();
  expect(list.rows()).toEqual(kept);
});

// After 6 of 25 rows are gone, the two loaded pages contain 10 + 9 = 19 rows. If page 2 fails,
// only the 10 rows of page 1 remain.
test.each([
  ['all loaded pages', Infinity, 19],
  ['only the pages before a failed one', 2, 10],
])('reloading in place shows %s', async (_, failingPage, count) => {
  let kept = Array.from({ length: 25 }, (_, id) => ({ id }));
  let firstFailing = Infinity;
  const list = listOf(
    () => 0,
    async (_, page) => {
      if (page >= firstFailing) return { ok: false, refused: false, status: 0, message: '' };
      return { ok: true, data: { rows: kept.slice((page - 1) * 10, page * 10), total: kept.length } };
    },
  );
  TestBed.tick();
  await settle();
  await list.next();
  kept = kept.slice(6);
  firstFailing = failingPage;
  await list.reload(true);
  expect(list.rows()).toEqual(kept.slice(0, count));
  // The list must now continue with page 2, the first one missing.
  firstFailing = Infinity;
  while (!list.complete()) await list.next();
  expect(list.rows()).toEqual(kept);
});

// As strings, '2' >= '10' is true, so the list would end after two pages if the values weren't
// converted.
test('replies can contain page numbers as strings', async () => {
  const list = listOf(
    () => 0,
    async (_, page) => ({ ok: true, data: { records: [{ id: page }], current: `${page}`, pages: '10' } as never }),
  );
  TestBed.tick();
  await settle();
  while (!list.complete()) await list.next();
  expect(list.rows()).toHaveLength(10);
});

test('rows that are deleted while their page is loading do not reappear', async () => {
  const filter = signal('short');
  const kept: Record<string, { id: number }[]> = { short: [{ id: 1 }, { id: 2 }], none: [], other: [{ id: 2 }] };
  const list = listOf(filter, async (name, page) => {
    // The reply is fixed before the wait, so it still contains rows that are deleted in the
    // meantime.
    const records = [...kept[name]!];
    await settle();
    return { ok: true, data: { records: page === 1 ? records : [], current: page, pages: 1 } };
  });
  const remove = (gone: number) => {
    for (const name in kept) kept[name] = kept[name]!.filter(({ id }) => !sameId(id, gone));
    list.drop(({ id }) => sameId(id, gone));
  };
  const loaded = () => expect.poll(() => list.loading()).toBe(false);
  TestBed.tick();
  await loaded();

  // Not awaited, so that the deletion happens during the load. `drop` then requests the page
  // again, and the older reply is ignored.
  void list.reload();
  remove(1);
  await loaded();
  expect(list.rows()).toEqual([{ id: 2 }]);

  // An empty first page sets the page size to 0, which `drop` must not divide by.
  filter.set('none');
  TestBed.tick();
  await loaded();
  filter.set('other');
  TestBed.tick();
  remove(2);
  await loaded();
  expect(list.rows()).toEqual([]);
});

// The new query must reset the page number: after two pages of the old one, `next` would otherwise
// ask for page 3.
test('`next` requests the first page again if it has failed', async () => {
  const query = signal('long');
  const asked: string[] = [];
  const list = listOf(query, async (name, page) => {
    asked.push(`${name} ${page}`);
    if (name === 'refused') return { ok: false, refused: true, status: 1001, message: '' };
    return { ok: true, data: { records: [{ id: page }], current: page, pages: 3 } };
  });
  TestBed.tick();
  await settle();
  await list.next();
  query.set('refused');
  TestBed.tick();
  await settle();
  await list.next();
  expect(asked).toEqual(['long 1', 'long 2', 'refused 1', 'refused 1']);
});
