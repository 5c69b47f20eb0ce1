import { Injectable, effect, inject, signal, untracked } from '@angular/core';
import { idle } from '../device/idle';
import { UtilService } from '../dialogs/util.service';
import { Page } from '../navigation/page';

interface LastSent {
  /** The page that has sent it. */
  by?: Page | null;
  /** Whether it was a new record, and not a step of an existing one. */
  isNew?: boolean;
}

/** What users report, take a step on or take back, by the ids of the apps that it belongs to. */
@Injectable({ providedIn: 'root' })
export class Sent {
  private readonly util = inject(UtilService);
  private readonly counts = signal<Record<string, number>>({});
  last: LastSent = {};

  /** Once something has arrived at its server, from whichever page. Several ids are joined by ",". */
  publish(ids: string, last: LastSent = {}): void {
    this.last = last;
    this.counts.update((counts) => {
      return { ...counts, ...Object.fromEntries(ids.split(',').map((id) => [id, (counts[id] ?? 0) + 1])) };
    });
    this.util.eventsPublish('todo:change', ids);
  }

  /** Grows with everything that is sent for an app, or for one of several. */
  count(ids: string): number {
    return ids.split(',').reduce((sum, id) => sum + (this.counts()[id] ?? 0), 0);
  }
}

/**
 * A page that shows an app's records reads them again after each that was sent, as soon as it is in front. It hears
 * whether the last one was sent from `here`, and whether it was new: a list shows its top only then, and otherwise keeps
 * the user's place.
 */
export function whenSent(id: () => string, run: (last: { here: boolean; isNew: boolean }) => void): void {
  const [page, sent] = [inject(Page), inject(Sent)];
  let read: number | undefined;
  effect(() => {
    const count = sent.count(id());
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
export function whenCounted(id: () => string, run: (again: boolean) => void): void {
  const [page, sent] = [inject(Page), inject(Sent)];
  let times = 0;
  effect(() => {
    sent.count(id());
    if (!page.shown()) return;
    const again = times++ > 0;
    // The list comes first.
    void idle(200).then(() => page.shown() && run(again));
  });
}
