import { Injectable, computed, effect, inject, signal, untracked } from '@angular/core';
import { BADGE } from '../device/badge';
import { UtilService, type TodoChange } from '../dialogs/util.service';
import { ProfileService, type Relation } from '../profile.service';
import { ApiService, UNREADABLE, listOf, type Reply } from '../requests/api.service';
import { Turns } from '../requests/turns';
import { withNumbers } from '../texts/numbers';
import { COUNTS, featureOf, roleOf, type Feature, type TodoSummary } from './features';

/** An app with a to-do counter. `info` is missing until the to-dos have been counted. */
export interface TodoApp {
  bundleId: string;
  name: string;
  icon: string;
  info?: TodoSummary;
}

/** Counts the user's to-dos in each app. Shows the total on the phone's home screen. */
@Injectable({ providedIn: 'root' })
export class TodoCount {
  private readonly api = inject(ApiService);
  private readonly profile = inject(ProfileService);

  private readonly counted = signal<{ relation?: Relation | null; apps: TodoApp[] }>({ apps: [] });
  /** Empty until the list for the selected relation has arrived. */
  readonly todoAppList = computed(() => {
    const { relation, apps } = this.counted();
    return relation === this.profile.currentRet() ? apps : [];
  });
  readonly total = computed(() => this.todoAppList().reduce((sum, { info }) => sum + (info?.totalNum || 0), 0));
  readonly loading = signal(false);
  /** Whether the last count is incomplete. */
  readonly failed = signal(false);

  private countedRelation?: Relation | null;
  /** The apps to count next, besides those that have no count yet. */
  private wanted?: TodoChange;
  private readonly turns = new Turns();

  constructor() {
    inject(UtilService).eventsSubscribe('todo:change', (change) => {
      // Not every app has to-dos.
      const hasCount = change === true || change.split(',').some((id) => featureOf(id)?.count);
      if (hasCount) void this.loadNotification(change);
    });
    effect(() => {
      const relation = this.profile.currentRet();
      if (relation !== this.countedRelation) untracked(() => void this.loadNotification());
    });
    const badge = inject(BADGE);
    effect(() => {
      const total = this.total();
      void badge().then((icon) => icon.set(total));
    });
  }

  /** Reloads the counts in `target`. Lets a running count finish first, unless another relation has been selected. */
  async loadNotification(target: TodoChange = true): Promise<void> {
    const relation = this.profile.currentRet();
    const hasSwitched = relation !== this.countedRelation;
    this.countedRelation = relation;
    const targets = [this.wanted, target];
    this.wanted = hasSwitched || this.failed() || targets.includes(true) ? true : targets.filter(Boolean).join();
    if (this.loading() && !hasSwitched) return;
    const isNewest = this.turns.next();
    this.loading.set(true);
    while (this.wanted !== undefined) {
      const next = this.wanted;
      this.wanted = undefined;
      const isComplete = await this.count(next, relation).catch(() => false);
      if (!isNewest()) return;
      this.failed.set(!isComplete);
    }
    this.loading.set(false);
  }

  /** Returns false if the counts are incomplete. Apps without a new count keep their previous number. */
  private async count(target: TodoChange, relation?: Relation | null): Promise<boolean> {
    if (!relation) return true;
    const reply = await listOf<TodoApp>(this.api.platform('/v1/application/getTodoApps'));
    if (!reply.ok || relation !== this.countedRelation) return reply.ok;

    const known = new Map(this.todoAppList().map(({ bundleId, info }) => [bundleId, info]));
    const apps = reply.data.map((app) => ({ ...app, info: known.get(app.bundleId) }));
    this.counted.set({ relation, apps });
    const named = target === true ? apps.map(({ bundleId }) => bundleId) : target.split(',');
    const countable = apps.flatMap((app) => {
      const count = featureOf(app.bundleId)?.count;
      return count ? [{ ...app, count }] : [];
    });
    const chosen = countable.filter(({ bundleId, info }) => !info || named.includes(bundleId));
    const replies = await Promise.all(chosen.map(({ bundleId, count }) => this.countApp(bundleId, count, relation)));
    // A service refuses users without access to its app, which isn't a failure. If all services refuse, the counts are
    // unknown.
    const allRefused = chosen.length > 0 && chosen.length === countable.length && !replies.some(({ ok }) => ok);
    return !allRefused && replies.every((one) => one.ok || one.refused);
  }

  private async countApp(
    bundleId: string,
    count: NonNullable<Feature['count']>,
    relation: Relation,
  ): Promise<Reply<unknown>> {
    // Counts in the role that works with the app: a teacher who acts as a parent still has to answer her visitors.
    const api = this.api.actingAs(this.profile.relationIn(relation.domain, roleOf(bundleId)));
    const reply = await ('module' in count
      ? api.module<TodoSummary | null>(count.module, count.url, count.args)
      : api.businessGet<TodoSummary | null>(count.url, {}, count.business));
    if (!reply.ok) return reply;
    const counts = withNumbers(reply.data ?? { totalNum: 0 }, COUNTS);
    if (typeof counts !== 'object') return UNREADABLE;
    const info = count.summary?.(counts) ?? counts;
    this.counted.update((held) =>
      held.relation !== relation
        ? held
        : { relation, apps: held.apps.map((app) => (app.bundleId === bundleId ? { ...app, info } : app)) },
    );
    return reply;
  }
}
