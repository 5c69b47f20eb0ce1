/** An app that the platform offers to a user in a certain role. */
export interface RoleApp {
  id: string;
  name: string;
  icon: string;
  bundleId: string;
  /** The name of a page, a web address, or "app:<Android package>,<iOS address>" for a separate app on the phone. */
  frontUrl?: string | null;
  permission?: unknown;
}

export interface RoleAppCategory {
  id: string;
  name?: string;
  children?: { id: string; name?: string; apps?: RoleApp[] }[];
}

export interface RecentApp {
  type: 'APP' | 'SCHOOL';
  relations: object;
  app: RoleApp;
  createTime: number;
  userId?: string;
}

export function createRecentlyApp(app: RoleApp, userId?: string): RecentApp {
  return { type: 'APP', relations: {}, app, createTime: Date.now(), userId };
}

/** Adds an entry to the list of recent apps, or updates the time of the entry for the same app. */
export function createRecentlyList(entry: RecentApp): void {
  const list = recentApps();
  const known = list.find(
    ({ type, app, userId }) => type === entry.type && app.id === entry.app.id && userId === entry.userId,
  );
  if (known) known.createTime = entry.createTime;
  else list.push(entry);
  localStorage.setItem('recent', JSON.stringify({ list }));
}

export function recentApps(): RecentApp[] {
  try {
    return JSON.parse(localStorage.getItem('recent') ?? '{}').list ?? [];
  } catch {
    return [];
  }
}
