import { Injectable, inject } from '@angular/core';
import { AccountService } from '../../../core/account/account.service';
import type { Relation } from '../../../core/profile.service';
import { ApiService, type PagedRows, type Reply } from '../../../core/requests/api.service';
import type { ApiKey } from '../../../core/setting.service';

/** `resource` is the platform's name for the app, and mostly also the name of the page that it opens. */
export interface SchoolApp {
  resource: string;
  name?: string;
  icon?: string;
}

type SchoolAppRow = Record<'resource' | 'appIcon' | 'app_icon' | 'appName' | 'app_name', string | undefined>;

export interface PlatformMessage {
  app?: { appName?: string };
  message: string;
  /** In milliseconds. */
  createTime: number;
}

/** How to count the to-dos of an app. */
export interface Counter {
  name: string;
  resource: string;
  /** The page that a tap on the counter opens. */
  page: string;
  permission: string;
  service: ApiKey;
  url: string;
  /** The numbers in the reply that are added up. */
  fields: readonly string[];
}

export const COUNTERS: readonly Counter[] = [
  {
    name: '隐患排查',
    // The platform's name for the danger app. No page has this name.
    resource: 'HiddenTroublePage',
    page: 'DangerTodoPage',
    permission: 'danger.record:read',
    service: 'danger_url',
    url: '/danger-app/v1/danger/record/getTodoNums',
    fields: ['created', 'assigned', 'processing', 'resolved'],
  },
  {
    name: '安全巡查',
    resource: 'PatrolIndexPage',
    page: 'PatrolTodoPage',
    permission: 'security.patrol:read',
    service: 'patrol_url',
    url: '/security-app/v1/security/patrol/count',
    fields: ['dayNew', 'monthNew', 'weekNew', 'specialNew'],
  },
  {
    name: '设备报修',
    resource: 'RepairListPage',
    page: 'RepairTodoPage',
    permission: 'security.equipment:read',
    service: 'equipment_url',
    url: '/equipment-app/v1/equipment/repair/getTodoNums',
    fields: ['CREATED', 'ASSIGNED', 'PROCESSING', 'RESOLVED'],
  },
];

@Injectable({ providedIn: 'any' })
export class SchoolHomeService {
  private readonly account = inject(AccountService);
  private readonly api = inject(ApiService);

  async apps({ domainUserId: userid, domain }: Relation): Promise<Reply<SchoolApp[]>> {
    const path = '/profile-app/v1/application/getRoleApp';
    const reply = await this.api.platform<{ appList?: SchoolAppRow[] }>(path, { userid, domain });
    if (!reply.ok) return reply;
    const apps = (reply.data?.appList ?? []).map((row) => ({
      resource: row.resource ?? '',
      name: row.appName || row.app_name,
      icon: row.appIcon || row.app_icon,
    }));
    return { ok: true, data: apps };
  }

  messages({ domainUserId }: Relation): Promise<Reply<PagedRows<PlatformMessage>>> {
    return this.api.platform('/profile-app/v1/message/search', {
      page: 0,
      size: 2,
      sort: 'createTime DESC',
      filters: [{ name: 'domainUserId', op: '=', value: domainUserId }],
    });
  }

  /** Returns undefined if the user lacks the permission or the request fails. */
  async count({ permission, service, url, fields }: Counter): Promise<number | undefined> {
    if (!(await this.account.validatePermission(permission))) return undefined;
    const reply = await this.api.module<{ my?: Record<string, number> } & Record<string, unknown>>(service, url);
    if (!reply.ok) return undefined;
    const numbers = reply.data?.my ?? reply.data ?? {};
    return fields.reduce((sum, field) => sum + (Number(numbers[field]) || 0), 0);
  }
}
