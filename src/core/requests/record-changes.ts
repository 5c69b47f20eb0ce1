import { Injectable, effect, inject, signal, untracked } from '@angular/core';
import { idle } from '../device/idle';
import { UtilService } from '../dialogs/util.service';
import { Page } from '../navigation/page';

/** The app id of each kind of record. For leave and visits, the id of the staff's app. */
export type RecordApp =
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
export type ChangedApps = RecordApp | symbol | readonly RecordApp[];

interface LastRequest {
  sender?: Page | null;
  /** Whether the request was for a new record or a draft. */
  isNew?: boolean;
}

/** Makes lists and counters reload after requests that may have changed their records. */
@Injectable({ providedIn: 'root' })
export class RecordChanges {
  private readonly util = inject(UtilService);
  private readonly counts = signal<Record<string | symbol, number>>({});
  lastRequest: LastRequest = {};

  /** Makes the lists and to-do counters of these apps reload. */
  publish(changes: ChangedApps, last: LastRequest = {}): void {
    const apps = [changes].flat();
    this.lastRequest = last;
    this.counts.update((counts) => {
      return { ...counts, ...Object.fromEntries(apps.map((app) => [app, (counts[app] ?? 0) + 1])) };
    });
    this.util.eventsPublish('todo:change', apps.filter((app) => typeof app === 'string').join());
  }

  count(changes: ChangedApps): number {
    return [changes].flat().reduce((sum, app) => sum + (this.counts()[app] ?? 0), 0);
  }
}

/**
 * Calls `run` after requests that may have changed records of these apps, as soon as the page is shown.
 *
 * `sentHere` is true if the page sent the last request. `isNew` is true if that request was for a new record or a
 * draft: lists then scroll to their top.
 */
export function whenChanged(apps: () => ChangedApps, run: (last: { sentHere: boolean; isNew: boolean }) => void): void {
  const page = inject(Page);
  const recordChanges = inject(RecordChanges);
  let handledCount: number | undefined;
  effect(() => {
    const count = recordChanges.count(apps());
    handledCount ??= count;
    if (!page.shown() || count === handledCount) return;
    handledCount = count;
    const { sender, isNew = false } = recordChanges.lastRequest;
    untracked(() => run({ sentHere: sender === page, isNew }));
  });
}

/**
 * Calls `run` each time the page is shown. While it is shown, also calls `run` after requests that may have changed
 * records of these apps, and after changes of signals that `apps` reads. `again` is false only when the page is first
 * shown.
 */
export function whenShownOrChanged(apps: () => ChangedApps, run: (again: boolean) => void): void {
  const page = inject(Page);
  const recordChanges = inject(RecordChanges);
  let times = 0;
  effect(() => {
    recordChanges.count(apps());
    if (!page.shown()) return;
    const again = times++ > 0;
    // Lets the page's list load first.
    void idle(200).then(() => page.shown() && run(again));
  });
}
