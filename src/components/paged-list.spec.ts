/*
 * Checks that `pagedList` ends with exactly the rows the service still has when rows are dropped
 * after two of three pages were loaded. The fake `load` slices the shared array `kept`, so
 * filtering it moves later rows to earlier pages.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { expect, test } from 'vitest';
import { Page } from '../core/page';
import { pagedList } from './paged-list';

test.each([
  ['some rows', [0, 1, 12]],
  ['a whole page', [0, 1, 2, 3, 4, 5, 6, 7, 8, 9]],
  ['all rows held', Array.from({ length: 20 }, (_, index) => index)],
])('once %s were deleted, the list goes on without a gap or a double', async (_, deleted) => {
  let kept = Array.from({ length: 25 }, (_, id) => ({ id }));
  const load = async (_: unknown, page: number) => {
    const records = kept.slice((page - 1) * 10, page * 10).map((row) => ({ ...row }));
    return { ok: true as const, data: { records, current: page, pages: Math.ceil(kept.length / 10) } };
  };
  TestBed.configureTestingModule({ providers: [{ provide: Page, useValue: { asked: signal(0) } }] });
  const list = TestBed.runInInjectionContext(() => pagedList(() => 0, load, 1));
  const settle = () => new Promise((resolve) => setTimeout(resolve));
  // Runs the effect that requests page 1; `settle` then lets the reply arrive.
  TestBed.tick();
  await settle();
  await list.next();
  expect(list.rows()).toHaveLength(20);

  // Must precede `drop`, which loads a page at once if no rows are left.
  kept = kept.filter(({ id }) => !deleted.includes(id));
  list.drop(({ id }) => deleted.includes(id));
  await settle();
  while (!list.complete()) await list.next();
  expect(list.rows()).toEqual(kept);
});
