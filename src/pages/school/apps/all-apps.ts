/*
 * Loads a tree of app categories, flattens it into groups, and keeps favourite apps in local
 * storage. `appGroups` takes the tree that `AllApps.load` returns. `commonApps` and
 * `storeCommonApps` share one stored text, which holds a set of apps for each member.
 */
import { Injectable, inject } from '@angular/core';
import type { RecentApp, RoleApp, RoleAppCategory } from '../../../core/features/role-apps';
import { ApiService, listOf, type Reply } from '../../../core/requests/api.service';
import { pathSegment, sameId } from '../../../core/texts/texts';

type Entry = RoleAppCategory & { apps?: RoleApp[] };

export interface AppGroup {
  id: string;
  label: string;
  apps: RoleApp[];
}

@Injectable({ providedIn: 'any' })
export class AllApps {
  private readonly api = inject(ApiService);

  load(relationId: string): Promise<Reply<RoleAppCategory[]>> {
    return listOf(this.api.platform(`/v1/application/getRoleAppTree/${pathSegment(relationId)}`));
  }
}

/** Groups can be inside categories or on the top level. */
export function appGroups(tree: readonly Entry[]): AppGroup[] {
  // An entry with `apps` is a group itself, and its children are ignored. Otherwise its direct
  // children are used, and those without `apps` are dropped.
  return tree
    .flatMap((entry): Entry[] => (entry.apps ? [entry] : (entry.children ?? [])))
    .flatMap(({ id, name, apps }) => (apps ? [{ id, label: name || '默认分类', apps }] : []));
}

/** The favourite apps of one member. They stay on the phone after a sign-out. */
interface CommonAppSet {
  apps: RecentApp[];
  userId?: string;
}

const KEY = 'commapps';

function commonAppSets(): CommonAppSet[] {
  try {
    return JSON.parse(localStorage.getItem(KEY) ?? '{}').list ?? [];
  } catch {
    // Text that can't be parsed counts as no favourites, and the next store replaces it.
    return [];
  }
}

export function commonApps(userId?: string): RecentApp[] {
  return commonAppSets().find((set) => sameId(set.userId, userId))?.apps ?? [];
}

export function storeCommonApps(apps: RecentApp[], userId?: string): void {
  // Leaves out the member's old set, so the new one replaces it and the sets of other members
  // stay.
  const others = commonAppSets().filter((set) => !sameId(set.userId, userId));
  localStorage.setItem(KEY, JSON.stringify({ list: [...others, { apps, userId }] }));
}
