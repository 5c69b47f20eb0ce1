import { Injectable, computed, effect, inject, signal, untracked } from '@angular/core';
import { BADGE } from '../device/badge';
import { UtilService, type TodoChange } from '../dialogs/util.service';
import { ProfileService, type Relation } from '../profile.service';
import { ApiService, UNREADABLE, listOf, type Reply } from '../requests/api.service';
import { Turns } from '../requests/turns';
import { withNumbers } from '../texts/numbers';
import { COUNTS, featureOf, roleOf, type Feature, type TodoSummary } from './features';

/** An app with to-dos; `info` is absent until they have been counted. */
export interface TodoApp {
  bundleId: string;
  name: string;
  icon: string;
  info?: TodoSummary;
}

/**
 * What waits for the user in the current relation: the apps that know to-dos, and how many each has. The app's icon
 * shows the sum.
 */
@Injectable({ providedIn: 'root' })
export class TodoCount {
  private readonly api = inject(ApiService);
  private readonly profile = inject(ProfileService);

  private readonly counted = signal<{ relation?: Relation | null; apps: TodoApp[] }>({ apps: [] });
  /** Another school's to-dos are none of the present one. */
  readonly todoAppList = computed(() => {
    const { relation, apps } = this.counted();
    return relation === this.profile.currentRet() ? apps : [];
  });
  readonly total = computed(() => this.todoAppList().reduce((sum, { info }) => sum + (info?.totalNum || 0), 0));
  readonly loading = signal(false);
  /** The last count left something out. */
  readonly failed = signal(false);

  /** The relation of the last count, and what is still to be counted: all apps, or some and those never counted. */
  private relation?: Relation | null;
  private wanted?: TodoChange;
  private readonly turns = new Turns();

  constructor() {
    inject(UtilService).eventsSubscribe('todo:change', (change) => {
      // Not every app has to-dos.
      const counted = change === true || change.split(',').some((id) => featureOf(id)?.count);
      if (counted) void this.loadNotification(change);
    });
    effect(() => {
      const relation = this.profile.currentRet();
      if (relation !== this.relation) untracked(() => void this.loadNotification());
    });
    const badge = inject(BADGE);
    effect(() => {
      const total = this.total();
      void badge().then((icon) => icon.set(total));
    });
  }

  /** Counts again; what is asked for meanwhile is counted right after, but another school doesn't wait. */
  async loadNotification(target: TodoChange = true): Promise<void> {
    const relation = this.profile.currentRet();
    const moved = relation !== this.relation;
    this.relation = relation;
    const both = [this.wanted, target];
    this.wanted = moved || this.failed() || both.includes(true) ? true : both.filter(Boolean).join();
    if (this.loading() && !moved) return;
    const newest = this.turns.next();
    this.loading.set(true);
    while (this.wanted !== undefined) {
      const next = this.wanted;
      this.wanted = undefined;
      const counted = await this.count(next, relation).catch(() => false);
      if (!newest()) return;
      this.failed.set(!counted);
    }
    this.loading.set(false);
  }

  /** False when the apps or some of the counts didn't arrive; what was known of them stays. */
  private async count(target: TodoChange, relation?: Relation | null): Promise<boolean> {
    if (!relation) return true;
    const reply = await listOf<TodoApp>(this.api.platform('/v1/application/getTodoApps'));
    if (!reply.ok || relation !== this.relation) return reply.ok;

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
    // Some services refuse for good whoever has no part in them. When all do, nobody knows what waits.
    const allRefused = chosen.length > 0 && chosen.length === countable.length && !replies.some(({ ok }) => ok);
    return !allRefused && replies.every((one) => one.ok || one.refused);
  }

  private async countApp(
    bundleId: string,
    count: NonNullable<Feature['count']>,
    relation: Relation,
  ): Promise<Reply<unknown>> {
    // In the role in which the row opens: as a parent, a teacher still has to answer her visitors.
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
