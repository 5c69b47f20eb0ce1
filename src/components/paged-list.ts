import { effect, inject, signal, untracked, type Signal } from '@angular/core';
import { UtilService } from '../core/dialogs/util.service';
import { whenAsked } from '../core/navigation/page';
import { pageOf, readable, type Reply, type Rows } from '../core/requests/api.service';
import { Turns } from '../core/requests/turns';
import { refusalOf, type LoadState } from './loaded';

export interface PagedList<T> extends LoadState {
  readonly rows: Signal<T[]>;
  /** Number of all rows, where the service tells it. */
  readonly total: Signal<number>;
  /** Nothing follows the rows held. */
  readonly complete: Signal<boolean>;
  /** How often the list has begun anew. */
  readonly begun: Signal<number>;
  /** Starts anew, or `inPlace`: then all rows held are read again, and the user stays where he is. */
  reload(inPlace?: boolean): Promise<void>;
  /** Asks for the next page, unless one is under way or none follows. */
  next(): Promise<void>;
  /** Changes a row in place. */
  change(row: T, changed: T): void;
  /** Takes out rows that are gone at the service, too. */
  drop(gone: (row: T) => boolean): void;
}

/** So many pages are read again at once; a list with more of them starts anew. */
const IN_PLACE = 10;

/**
 * A list that a server gives page by page. The signals that `query` reads decide what is listed: when one changes,
 * the rows go and the first page is asked for; `reload` keeps them until it has arrived. What `query` reads untracked
 * counts as it stands whenever the list begins anew.
 *
 * One load runs at a time, a page that failed is asked for again, and an answer to an earlier query is dropped.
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
  const begun = signal(0);
  const loading = signal(true);
  const message = signal('');
  const refusal = signal(0);
  const turns = new Turns();
  let current: Q;
  let page = firstPage;
  let asked = firstPage;
  /** How many rows a page has, and how many are in their place before the next one. */
  let size = 0;
  let settled = Infinity;

  const read = (from: Q, wanted: number) => readable(() => pageOf(load(from, wanted)));

  async function begin(): Promise<void> {
    if (await ask(firstPage)) begun.update((times) => times + 1);
  }

  /** Answers whether the rows have arrived. */
  async function ask(wanted: number, count = 1): Promise<boolean> {
    const newest = turns.next();
    asked = wanted;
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
    // What follows a page that got lost is asked for once more when it comes into sight.
    const lost = replies.findIndex(({ ok }) => !ok);
    const pages = replies.slice(0, lost < 0 ? count : lost).flatMap((one) => (one.ok ? one.data : []));
    const arrived = pages.flatMap((one) => one.rows);
    current = from;
    page = wanted + pages.length;
    const { rows: last, total: all, current: at = page - 1, pages: end } = pages.at(-1)!;
    if (wanted === firstPage) size = reply.data.rows.length;
    rows.update((held) => (wanted === firstPage ? arrived : [...held.slice(0, settled), ...arrived]));
    settled = Infinity;
    total.set(all ?? 0);
    // Without a number of all rows only an empty page tells the end.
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
      void begin();
    });
  });
  whenAsked(() => void begin());

  return {
    rows: rows.asReadonly(),
    total: total.asReadonly(),
    complete: complete.asReadonly(),
    begun: begun.asReadonly(),
    loading: loading.asReadonly(),
    message: message.asReadonly(),
    refusal: refusal.asReadonly(),
    reload: async (inPlace = false) => {
      const held = Math.ceil(rows().length / size) || 1;
      if (inPlace && held <= IN_PLACE) await ask(firstPage, held);
      else await begin();
    },
    next: async () => {
      if (!loading() && !complete()) await ask(page);
    },
    change: (row, changed) => rows.update((held) => held.map((one) => (one === row ? changed : one))),
    drop(gone) {
      rows.update((held) => held.filter((row) => !gone(row)));
      if (complete() && !loading()) return;
      // The others have moved up: the page in which those held end is asked for once more. So is one under way, which
      // may still have the rows that are gone.
      const whole = size && Math.floor(rows().length / size);
      page = Math.min(firstPage + whole, loading() ? asked : Infinity);
      settled = whole * size;
      if (loading() || !rows().length) void ask(page);
    },
  };
}
