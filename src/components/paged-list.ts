import { effect, inject, signal, untracked, type Signal } from '@angular/core';
import { UtilService } from '../core/dialogs/util.service';
import { whenNotificationTapped } from '../core/navigation/page';
import { pageOf, catchUnreadable, type Reply, type Rows } from '../core/requests/api.service';
import { Turns } from '../core/requests/turns';
import { refusalOf, type LoadState } from './loaded';

export interface PagedList<T> extends LoadState {
  readonly rows: Signal<T[]>;
  /** Number of all rows; 0 if the service doesn't send it. */
  readonly total: Signal<number>;
  /** Whether all pages are loaded. */
  readonly complete: Signal<boolean>;
  /** Changes when the list starts again with its first page. `ion-content[list]` then scrolls to the top. */
  readonly restarts: Signal<number>;
  /** Loads the first page again. With `inPlace`, reloads all loaded pages and keeps the scroll position. */
  reload(inPlace?: boolean): Promise<void>;
  /** Loads the next page, unless the list is loading or complete. */
  next(): Promise<void>;
  /** Replaces a row. */
  change(row: T, changed: T): void;
  /** Removes rows that the service has deleted. */
  drop(gone: (row: T) => boolean): void;
}

/** Lists with more loaded pages start again with the first page, even if `reload` is called with `inPlace`. */
const MAX_PAGES_IN_PLACE = 10;

/**
 * Loads a list page by page, for `ion-content[list]`. When a signal that `query` reads changes, the rows are removed
 * and the first page is loaded. `reload` keeps the old rows until the new ones are loaded. Changes of signals that
 * `query` reads with `untracked` take effect with the next load of the first page.
 *
 * A failed page is loaded again by the next call of `next`. Replies to an earlier query are ignored.
 */
export function pagedList<Q, T>(
  query: () => Q,
  load: (query: Q, page: number) => Promise<Reply<Rows<T>>>,
  firstPage = 0,
): PagedList<T> {
  const util = inject(UtilService);
  const rows = signal<T[]>([]);
  const total = signal(0);
  const complete = signal(false);
  const restarts = signal(0);
  const loading = signal(true);
  const message = signal('');
  const refusal = signal(0);
  const turns = new Turns();
  let current: Q;
  let page = firstPage;
  let requested = firstPage;
  /** Number of rows in a full page. */
  let pageSize = 0;
  /** Number of rows that stay when the next page arrives. That page also contains the rows after them. */
  let keptRows = Infinity;

  const read = (from: Q, wanted: number) => catchUnreadable(() => pageOf(load(from, wanted)));

  async function restart(): Promise<void> {
    if (await loadPages(firstPage)) restarts.update((times) => times + 1);
  }

  /** Loads `count` pages, beginning with `wanted`. Returns whether the first of them was loaded. */
  async function loadPages(wanted: number, count = 1): Promise<boolean> {
    const newest = turns.next();
    requested = wanted;
    loading.set(true);
    const from = wanted === firstPage ? untracked(query) : current;
    const replies = await Promise.all(Array.from({ length: count }, (_, index) => read(from, wanted + index)));
    if (!newest()) return false;
    loading.set(false);
    const reply = replies[0]!;
    message.set(reply.ok ? '' : reply.message);
    refusal.set(refusalOf(reply));
    if (!reply.ok) {
      if (rows().length) util.presentLoadFailure(reply.message);
      return false;
    }
    // If a page failed, the pages after it are ignored. They are loaded again when the user scrolls to them.
    const lost = replies.findIndex(({ ok }) => !ok);
    const pages = replies.slice(0, lost < 0 ? count : lost).flatMap((one) => (one.ok ? one.data : []));
    const arrived = pages.flatMap((one) => one.rows);
    current = from;
    page = wanted + pages.length;
    const { rows: last, total: all, current: at = page - 1, pages: end } = pages.at(-1)!;
    if (wanted === firstPage) pageSize = reply.data.rows.length;
    rows.update((held) => (wanted === firstPage ? arrived : [...held.slice(0, keptRows), ...arrived]));
    keptRows = Infinity;
    total.set(all ?? 0);
    // If the service sends neither the number of rows nor of pages, an empty page marks the end.
    complete.set(!last.length || (end === undefined ? rows().length >= (all ?? Infinity) : at >= end));
    return true;
  }

  effect(() => {
    current = query();
    page = firstPage;
    untracked(() => {
      rows.set([]);
      total.set(0);
      complete.set(false);
      void restart();
    });
  });
  whenNotificationTapped(() => void restart());

  return {
    rows: rows.asReadonly(),
    total: total.asReadonly(),
    complete: complete.asReadonly(),
    restarts: restarts.asReadonly(),
    loading: loading.asReadonly(),
    message: message.asReadonly(),
    refusal: refusal.asReadonly(),
    reload: async (inPlace = false) => {
      const held = Math.ceil(rows().length / pageSize) || 1;
      if (inPlace && held <= MAX_PAGES_IN_PLACE) await loadPages(firstPage, held);
      else await restart();
    },
    next: async () => {
      if (!loading() && !complete()) await loadPages(page);
    },
    change: (row, changed) => rows.update((held) => held.map((one) => (one === row ? changed : one))),
    drop(gone) {
      rows.update((held) => held.filter((row) => !gone(row)));
      if (complete() && !loading()) return;
      // In the service's list, later rows have moved up to fill the gaps, so the last incomplete page is loaded again.
      // A page that is still loading may contain the deleted rows, so that page is loaded again, too.
      const whole = pageSize && Math.floor(rows().length / pageSize);
      page = Math.min(firstPage + whole, loading() ? requested : Infinity);
      keptRows = whole * pageSize;
      if (loading() || !rows().length) void loadPages(page);
    },
  };
}
