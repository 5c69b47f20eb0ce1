import { computed, effect, inject, signal, untracked, type Signal } from '@angular/core';
import { UtilService } from '../core/dialogs/util.service';
import { NavService } from '../core/navigation/nav.service';
import { Page } from '../core/navigation/page';
import { readable, type Reply } from '../core/requests/api.service';
import { Turns } from '../core/requests/turns';

/** What a page shows while there is nothing else to show. */
export interface LoadState {
  readonly loading: Signal<boolean>;
  /** Why the last load failed; empty after a success. */
  readonly message: Signal<string>;
  /** The code of the refusal that the last load met; 0 for none. */
  readonly refusal: Signal<number>;
  reload(): Promise<void>;
}

export interface Loaded<T> extends LoadState {
  /** The last data that arrived for the present query; a failed reload keeps it. */
  readonly data: Signal<T | undefined>;
  /**
   * For a tap that needs the data: covers the screen until it has arrived. Nothing when that fails, which the user is
   * told, nor when the user has gone on meanwhile.
   */
  awaited(): Promise<T | undefined>;
}

/**
 * What a page reads from a server when it opens. The signals that `query` reads decide what is loaded: when one
 * changes, the old data goes and the new is asked for. `reload` keeps the data until the new has arrived.
 */
export function loaded<Q, T>(query: () => Q, load: (query: Q) => Promise<Reply<T>>): Loaded<T> {
  const util = inject(UtilService);
  const data = signal<T | undefined>(undefined);
  const loading = signal(true);
  const message = signal('');
  const refusal = signal(0);
  const turns = new Turns();
  let current: Q;
  let latest: Promise<void>;

  const reload = () => (latest = ask());
  async function ask(): Promise<void> {
    const newest = turns.next();
    loading.set(true);
    const reply = await readable(() => load(current));
    if (!newest()) return;
    if (reply.ok) data.set(reply.data);
    // What is shown then hides the message.
    else if (data() !== undefined) util.presentLoadFailure(reply.message);
    message.set(reply.ok ? '' : reply.message);
    refusal.set(refusalOf(reply));
    loading.set(false);
  }

  effect(() => {
    current = query();
    untracked(() => {
      data.set(undefined);
      void reload();
    });
  });
  return {
    data: data.asReadonly(),
    loading: loading.asReadonly(),
    message: message.asReadonly(),
    refusal: refusal.asReadonly(),
    reload,
    async awaited() {
      if (data() !== undefined) return data();
      const uncover = util.presentLoading();
      await (loading() ? latest : reload());
      if (!uncover()) return undefined;
      util.presentToast(message());
      return data();
    },
  };
}

export function refusalOf(reply: Reply<unknown>): number {
  return !reply.ok && reply.refused ? reply.status : 0;
}

/** For a page that is of no use to whom its service refuses: once nothing lies over it, it says so, and closes. */
export function closeWhenRefused({ refusal }: Pick<LoadState, 'refusal'>): void {
  const [nav, page, util] = [inject(NavService), inject(Page), inject(UtilService)];
  effect(() => {
    const code = refusal();
    if (!code || nav.front() !== page || page.leaving()) return;
    untracked(() => util.httpError(code));
    page.closeSoon(undefined, 2000);
  });
}

/** Several loads as one: it says what went wrong first, and repeats only what has failed. */
export function together(...loads: LoadState[]): LoadState {
  const failed = () => loads.filter(({ message }) => message());
  return {
    loading: computed(() => loads.some(({ loading }) => loading())),
    message: computed(() => failed()[0]?.message() ?? ''),
    refusal: computed(() => failed()[0]?.refusal() ?? 0),
    reload: async () => void (await Promise.all(failed().map((each) => each.reload()))),
  };
}
