import { Injectable, effect, inject, signal, untracked } from '@angular/core';
import { idle } from '../device/idle';
import { UtilService } from '../dialogs/util.service';
import { Page } from '../navigation/page';

interface LastSent {
  /** The page that sent the request. */
  by?: Page | null;
  /** Whether the request created a record. Otherwise, it changed one. */
  isNew?: boolean;
}

/** Counts the requests that may have changed records, by app id, so that lists and counters can reload. */
@Injectable({ providedIn: 'root' })
export class Sent {
  private readonly util = inject(UtilService);
  private readonly counts = signal<Record<string, number>>({});
  last: LastSent = {};

  /** Makes the lists and counters of these apps reload. `ids` are app ids, joined by ",". */
  publish(ids: string, last: LastSent = {}): void {
    this.last = last;
    this.counts.update((counts) => {
      return { ...counts, ...Object.fromEntries(ids.split(',').map((id) => [id, (counts[id] ?? 0) + 1])) };
    });
    this.util.eventsPublish('todo:change', ids);
  }

  /** Returns how many requests may have changed records of these apps. */
  count(ids: string): number {
    return ids.split(',').reduce((sum, id) => sum + (this.counts()[id] ?? 0), 0);
  }
}

/**
 * Runs after each request that may have changed records of an app, as soon as the page is shown.
 *
 * `here` is whether the page itself sent the last request. `isNew` is whether the last request created a record: only
 * then does a list scroll to its top.
 */
export function whenSent(id: () => string, run: (last: { here: boolean; isNew: boolean }) => void): void {
  const [page, sent] = [inject(Page), inject(Sent)];
  let handled: number | undefined;
  effect(() => {
    const count = sent.count(id());
    handled ??= count;
    if (!page.shown() || count === handled) return;
    handled = count;
    const { by, isNew = false } = sent.last;
    untracked(() => run({ here: by === page, isNew }));
  });
}

/**
 * Runs whenever the page is shown, and after each request that may have changed records of an app. `again` is false
 * only the first time.
 */
export function whenCounted(id: () => string, run: (again: boolean) => void): void {
  const [page, sent] = [inject(Page), inject(Sent)];
  let times = 0;
  effect(() => {
    sent.count(id());
    if (!page.shown()) return;
    const again = times++ > 0;
    // Lets the page's list load first.
    void idle(200).then(() => page.shown() && run(again));
  });
}
