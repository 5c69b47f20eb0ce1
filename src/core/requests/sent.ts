import { Injectable, effect, inject, signal, untracked } from '@angular/core';
import { idle } from '../device/idle';
import { UtilService } from '../dialogs/util.service';
import { Page } from '../navigation/page';

/** The apps whose records users create, change or revoke. Each has an entry in `FEATURES`. */
export type ChangingApp =
  | 'danger'
  | 'equipment'
  | 'patrol'
  | 'dispute'
  | 'bullying'
  | 'bureau'
  | 'leaveApro'
  | 'accessStaf'
  | 'security-ledger';

/** The apps whose records a request changes. A feature without an entry in `FEATURES` uses a symbol of its own. */
export type Changes = ChangingApp | symbol | readonly ChangingApp[];

interface LastSent {
  /** The page that has sent it. */
  by?: Page | null;
  /** Whether it was a new record, and not a step of an existing one. */
  isNew?: boolean;
}

/** Counts the changes that users make to the records of each app. */
@Injectable({ providedIn: 'root' })
export class Sent {
  private readonly util = inject(UtilService);
  private readonly counts = signal<Record<string | symbol, number>>({});
  last: LastSent = {};

  /** Reloads the lists and the to-do counters of the changed apps. */
  publish(changes: Changes, last: LastSent = {}): void {
    const apps = [changes].flat();
    this.last = last;
    this.counts.update((counts) => {
      return { ...counts, ...Object.fromEntries(apps.map((app) => [app, (counts[app] ?? 0) + 1])) };
    });
    this.util.eventsPublish('todo:change', apps.filter((app) => typeof app === 'string').join());
  }

  /** The number of changes to the records of these apps. */
  count(changes: Changes): number {
    return [changes].flat().reduce((sum, app) => sum + (this.counts()[app] ?? 0), 0);
  }
}

/**
 * A page that shows an app's records reads them again after each that was sent, as soon as it is in front. It hears
 * whether the last one was sent from `here`, and whether it was new: a list shows its top only then, and otherwise keeps
 * the user's place.
 */
export function whenSent(apps: () => Changes, run: (last: { here: boolean; isNew: boolean }) => void): void {
  const [page, sent] = [inject(Page), inject(Sent)];
  let read: number | undefined;
  effect(() => {
    const count = sent.count(apps());
    read ??= count;
    if (!page.shown() || count === read) return;
    read = count;
    const { by, isNew = false } = sent.last;
    untracked(() => run({ here: by === page, isNew }));
  });
}

/**
 * What a page counts is counted anew whenever it comes to the front, and after each that was sent meanwhile. Only the
 * first time it isn't `again`.
 */
export function whenCounted(apps: () => Changes, run: (again: boolean) => void): void {
  const [page, sent] = [inject(Page), inject(Sent)];
  let times = 0;
  effect(() => {
    sent.count(apps());
    if (!page.shown()) return;
    const again = times++ > 0;
    // The list comes first.
    void idle(200).then(() => page.shown() && run(again));
  });
}
