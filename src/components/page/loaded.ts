import { computed, effect, inject, signal, untracked, type Signal } from '@angular/core';
import { UtilService } from '../../core/dialogs/util.service';
import { NavService } from '../../core/navigation/nav.service';
import { Page } from '../../core/navigation/page';
import { catchUnreadable, type Reply } from '../../core/requests/api.service';
import { Turns } from '../../core/requests/turns';

/** The state of a load, which `app-load-state` shows. */
export interface LoadState {
  readonly loading: Signal<boolean>;
  /** The error message of the last load; empty after a success. */
  readonly message: Signal<string>;
  /** The error code if the last load was refused; otherwise 0. */
  readonly refusalCode: Signal<number>;
  reload(): Promise<void>;
}

export interface Loaded<T> extends LoadState {
  /** The data of the current query. A failed reload keeps the old data. */
  readonly data: Signal<T | undefined>;
  /**
   * Shows a cover while the data is loading. Returns undefined if the user closes the cover or the load fails. A toast
   * shows the error.
   */
  waitForData(): Promise<T | undefined>;
}

/**
 * Loads the data of a page. When a signal in `query` changes, the old data is removed and new data is loaded. `reload`
 * keeps the old data until the new data is loaded.
 */
export function loaded<Q, T>(query: () => Q, load: (query: Q) => Promise<Reply<T>>): Loaded<T> {
  const util = inject(UtilService);
  const data = signal<T | undefined>(undefined);
  const loading = signal(true);
  const message = signal('');
  const refusalCode = signal(0);
  const turns = new Turns();
  let current: Q;
  let latestLoad: Promise<void>;

  const reload = () => (latestLoad = request());
  async function request(): Promise<void> {
    const isNewest = turns.next();
    loading.set(true);
    const reply = await catchUnreadable(() => load(current));
    if (!isNewest()) return;
    if (reply.ok) data.set(reply.data);
    // With old data, no `app-load-state` shows the error.
    else if (data() !== undefined) util.presentLoadFailure(reply.message);
    message.set(reply.ok ? '' : reply.message);
    refusalCode.set(refusalOf(reply));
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
    refusalCode: refusalCode.asReadonly(),
    reload,
    async waitForData() {
      if (data() !== undefined) return data();
      const uncover = util.presentLoading();
      await (loading() ? latestLoad : reload());
      if (!uncover()) return undefined;
      util.presentToast(message());
      return data();
    },
  };
}

export function refusalOf(reply: Reply<unknown>): number {
  return !reply.ok && reply.refused ? reply.status : 0;
}

/** If the page's data is refused, waits until the page is in front, then shows the error and closes the page. */
export function closeWhenRefused({ refusalCode }: Pick<LoadState, 'refusalCode'>): void {
  const nav = inject(NavService);
  const page = inject(Page);
  const util = inject(UtilService);
  effect(() => {
    const code = refusalCode();
    if (!code || nav.front() !== page || page.leaving()) return;
    untracked(() => util.httpError(code));
    page.closeSoon(undefined, 2000);
  });
}

/** Combines several loads into one state. Shows the first error, and reloads only the failed loads. */
export function combineLoads(...loads: LoadState[]): LoadState {
  const failed = () => loads.filter(({ message }) => message());
  return {
    loading: computed(() => loads.some(({ loading }) => loading())),
    message: computed(() => failed()[0]?.message() ?? ''),
    refusalCode: computed(() => failed()[0]?.refusalCode() ?? 0),
    reload: async () => void (await Promise.all(failed().map((each) => each.reload()))),
  };
}
