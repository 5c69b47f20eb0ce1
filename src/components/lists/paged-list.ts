import { effect, inject, signal, untracked, type Signal } from '@angular/core';
import { UtilService } from '../../core/dialogs/util.service';
import { whenNotificationTapped } from '../../core/navigation/page';
import { pageOf, catchUnreadable, type Reply, type Rows } from '../../core/requests/api.service';
import { Turns } from '../../core/requests/turns';
import { refusalOf, type LoadState } from '../page/loaded';

export interface PagedList<T> extends LoadState {
  readonly rows: Signal<T[]>;
  /** Number of all rows; 0 if the service doesn't send it. */
  readonly total: Signal<number>;
  /** Whether all pages are loaded. */
  readonly complete: Signal<boolean>;
  /** Number of successful starts, including the first. `ion-content[list]` scrolls to the top after each of them. */
  readonly restarts: Signal<number>;
  /** Starts again with the first page. With `inPlace`, reloads all loaded pages without scrolling. */
  reload(inPlace?: boolean): Promise<void>;
  /** Loads the next page, unless the list is loading or complete. */
  next(): Promise<void>;
  change(row: T, changed: T): void;
  /** Removes rows that the service has deleted. */
  drop(isDeleted: (row: T) => boolean): void;
}

/** With more loaded pages, `reload` ignores `inPlace`. */
const MAX_PAGES_IN_PLACE = 10;

/**
 * Loads a list page by page, for `ion-content[list]`. When a signal in `query` changes, the rows are removed and the
 * list starts again. A signal that `query` reads with `untracked` takes effect at the next start.
 *
 * `reload` keeps the old rows until the new ones are loaded. After a failure, `next` loads the first missing page.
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
  const refusalCode = signal(0);
  const turns = new Turns();
  let currentQuery: Q;
  let nextPage = firstPage;
  let requestedPage = firstPage;
  let pageSize = 0;
  /**
   * How many of the loaded rows to keep when the next page is added. If `drop` leaves an incomplete last page, its rows
   * aren't kept, because this page is loaded again.
   */
  let keptRows = Infinity;

  const loadPage = (usedQuery: Q, page: number) => catchUnreadable(() => pageOf(load(usedQuery, page)));

  async function restart(): Promise<void> {
    if (await loadPages(firstPage)) restarts.update((times) => times + 1);
  }

  /** Loads `count` pages from `start`. Returns false if the first one fails or a newer load begins. */
  async function loadPages(start: number, count = 1): Promise<boolean> {
    const isNewest = turns.next();
    requestedPage = start;
    loading.set(true);
    const usedQuery = start === firstPage ? untracked(query) : currentQuery;
    const replies = await Promise.all(Array.from({ length: count }, (_, index) => loadPage(usedQuery, start + index)));
    if (!isNewest()) return false;
    loading.set(false);
    const reply = replies[0]!;
    message.set(reply.ok ? '' : reply.message);
    refusalCode.set(refusalOf(reply));
    if (!reply.ok) {
      if (rows().length) util.presentLoadFailure(reply.message);
      return false;
    }
    // Leaves out a failed page and all pages after it. Scrolling loads these pages again.
    const failedIndex = replies.findIndex(({ ok }) => !ok);
    const pages = replies.slice(0, failedIndex < 0 ? count : failedIndex).flatMap((one) => (one.ok ? one.data : []));
    const newRows = pages.flatMap((page) => page.rows);
    currentQuery = usedQuery;
    nextPage = start + pages.length;
    if (start === firstPage) pageSize = reply.data.rows.length;
    rows.update((held) => (start === firstPage ? newRows : [...held.slice(0, keptRows), ...newRows]));
    keptRows = Infinity;
    const last = pages.at(-1)!;
    total.set(last.total ?? 0);
    // Without the number of rows or pages, an empty page marks the end.
    const isLast =
      last.pages === undefined
        ? rows().length >= (last.total ?? Infinity)
        : (last.current ?? nextPage - 1) >= last.pages;
    complete.set(!last.rows.length || isLast);
    return true;
  }

  effect(() => {
    currentQuery = query();
    nextPage = firstPage;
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
    refusalCode: refusalCode.asReadonly(),
    reload: async (inPlace = false) => {
      const loadedPages = Math.ceil(rows().length / pageSize) || 1;
      if (inPlace && loadedPages <= MAX_PAGES_IN_PLACE) await loadPages(firstPage, loadedPages);
      else await restart();
    },
    next: async () => {
      if (!loading() && !complete()) await loadPages(nextPage);
    },
    change: (row, changed) => rows.update((held) => held.map((one) => (one === row ? changed : one))),
    drop(isDeleted) {
      rows.update((held) => held.filter((row) => !isDeleted(row)));
      if (complete() && !loading()) return;
      // Later rows have moved up in the service's list. If the last loaded page is now incomplete, it is loaded again.
      // A page that is still loading may contain deleted rows, so it is requested again, too.
      const fullPages = pageSize && Math.floor(rows().length / pageSize);
      nextPage = Math.min(firstPage + fullPages, loading() ? requestedPage : Infinity);
      keptRows = fullPages * pageSize;
      if (loading() || !rows().length) void loadPages(nextPage);
    },
  };
}
