import { Injectable, computed, effect, inject, signal, untracked } from '@angular/core';
import { ApiService } from './api.service';
import { BADGE } from './device/badge';
import { featureOf, type TodoSummary } from './features';
import { ProfileService, type Relation } from './profile.service';
import { UtilService, type TodoChange } from './util.service';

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

  constructor() {
    inject(UtilService).eventsSubscribe('todo:change', (change) => void this.loadNotification(change));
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

  /** Counts again; what is asked for meanwhile is counted right after. */
  async loadNotification(target: TodoChange = true): Promise<void> {
    const both = [this.wanted, target];
    this.wanted = both.includes(true) ? true : both.filter(Boolean).join();
    if (this.loading()) return;
    this.loading.set(true);
    while (this.wanted !== undefined) {
      const next = this.wanted;
      this.wanted = undefined;
      this.failed.set(!(await this.count(next)));
    }
    this.loading.set(false);
  }

  /** False when the apps or some of the counts didn't arrive; what was known of them stays. */
  private async count(target: TodoChange): Promise<boolean> {
    const relation = (this.relation = this.profile.currentRet());
    if (!relation) return true;
    const reply = await this.api.platform<TodoApp[]>('/v1/application/getTodoApps');
    if (!reply.ok || relation !== this.profile.currentRet()) return reply.ok;

    const known = new Map(this.todoAppList().map(({ bundleId, info }) => [bundleId, info]));
    const apps = (reply.data ?? []).map((app) => ({ ...app, info: known.get(app.bundleId) }));
    this.counted.set({ relation, apps });
    const named = target === true ? apps.map(({ bundleId }) => bundleId) : target.split(',');
    const chosen = apps.filter(({ bundleId, info }) => !info || named.includes(bundleId));
    return (await Promise.all(chosen.map(({ bundleId }) => this.countApp(bundleId, relation)))).every(Boolean);
  }

  private async countApp(bundleId: string, relation: Relation): Promise<boolean> {
    const { count } = featureOf(bundleId) ?? {};
    if (!count) return true;
    const reply = await ('module' in count
      ? this.api.module<TodoSummary>(count.module, count.url, count.args)
      : this.api.businessGet<TodoSummary>(count.url, {}, count.business));
    if (!reply.ok) return false;
    const counts = reply.data ?? {};
    const info = count.summary?.(counts) ?? counts;
    this.counted.update((held) =>
      held.relation !== relation
        ? held
        : { relation, apps: held.apps.map((app) => (app.bundleId === bundleId ? { ...app, info } : app)) },
    );
    return true;
  }
}
