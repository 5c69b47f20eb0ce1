import { Injectable, inject } from '@angular/core';
import {
  ApiService,
  listOf,
  pageOf,
  type PagedRows,
  type Reply,
  type SearchFilter,
} from '../../../core/requests/api.service';
import { AreasService } from '../../../core/school/areas.service';
import type { Once } from '../../../core/requests/once';
import { withNumbers } from '../../../core/texts/numbers';
import { firstOfMonth, midnight, millisecondsOf, monday } from '../../../core/texts/times';
import type { AreaNode, SchoolArea } from '../../../core/school/school-area';
import type { PatrolCycle, PatrolPlan, PatrolTask } from '../patrol';
import { releaseBody, type Release } from './release';

/** A first-level indicator with its second-level indicators. */
export interface Indicator {
  id: string;
  label: string;
  children?: { id: string; label: string }[];
}

/** The number of devices of one kind in one area. */
export interface DeviceAreaCount {
  deviceId: string;
  areaId: string;
  totalNum?: number;
  area?: SchoolArea;
  device?: { name?: string };
}

/** The numbers of open and done tasks by cycle: "dayNew", "dayChecked" and so on. */
export type CycleCounts = Partial<Record<string, number>>;

/** The tasks of a cycle: the user's own or, with `school`, the whole school's. `patrolOverviewId` selects one plan. */
export interface TaskScope {
  /** A `PatrolCycle` in upper, lower or mixed case. */
  type: string;
  school: boolean;
  patrolOverviewId?: string;
}

/** Conditions that the user has set in the filter. */
export interface TaskConditions {
  filters: SearchFilter[];
  areaIds?: string[];
}

const PAGE = { size: 10 };
const is = (name: string, value: unknown): SearchFilter => ({ name, op: '=', value });

/** Reads and releases patrol plans, and lists their tasks. */
@Injectable({ providedIn: 'any' })
export class PlanningService {
  private readonly api = inject(ApiService);
  private readonly schoolAreas = inject(AreasService);

  /** Has no `find`: plans from the service lack their groups, so they can't be compared with the sent plan. */
  release(release: Release): Once<unknown> {
    const body = releaseBody(release);
    return { content: body, send: () => this.post('/v1/patrolOverview/createOverview', body) };
  }

  areas(): Promise<Reply<AreaNode[]>> {
    return this.schoolAreas.tree();
  }

  indicators(): Promise<Reply<Indicator[]>> {
    return listOf(this.post('/v1/patrol/security/tree'));
  }

  /** Counts the school's devices by kind and area. An empty `areaId` or `type` matches all. */
  devices(areaId: string, type: string): Promise<Reply<DeviceAreaCount[]>> {
    const query = new URLSearchParams({ areaId, type });
    return listOf(this.api.module('equipment_url', `/v1/deviceArea/statistics/num?${query}`));
  }

  /** Returns the coming holidays as local midnights. */
  async holidays(): Promise<Reply<ReadonlySet<number>>> {
    const endDate = new Date(new Date().getFullYear() + 2, 0).getTime();
    const reply = await listOf<{ day: number }>(this.post('/v1/patrol/holiday', { startDate: midnight(), endDate }));
    return reply.ok ? { ok: true, data: new Set(reply.data.map(({ day }) => millisecondsOf(day))) } : reply;
  }

  plans(type: string, filters: SearchFilter[], page: number): Promise<Reply<PagedRows<PatrolPlan>>> {
    const conditions = [is('type', type.toUpperCase()), ...filters];
    return this.post('/v1/patrolOverview/search', { page, ...PAGE, filters: conditions });
  }

  /** Returns the user's open tasks in all schools. With `day`, only those of that day, week or month. */
  todo(type: PatrolCycle, day: number | undefined, page: number): Promise<Reply<PagedRows<PatrolTask>>> {
    const filters = [is('type', type), is('state', 'NEW'), ...(day ? periodFilters(day, type) : [])];
    return this.post('/v1/patrol/search/todo', { page, ...PAGE, sort: 'updateTime DESC', filters });
  }

  async countTodo(type: PatrolCycle, day: number): Promise<number | undefined> {
    const filters = [is('state', 'NEW'), ...periodFilters(day, type), is('type', type)];
    const reply = await pageOf<unknown>(this.post('/v1/patrol/search/todo', { size: 1, filters }));
    return reply.ok ? reply.data.total : undefined;
  }

  tasks(
    { type, school, patrolOverviewId }: TaskScope,
    state: PatrolTask['state'] | undefined,
    conditions: TaskConditions | undefined,
    page: number,
    more: object = { sort: state === 'CHECKED' ? 'startDate DESC' : 'state DESC,startDate ASC' },
  ): Promise<Reply<PagedRows<PatrolTask>>> {
    const { filters = [], areaIds } = conditions ?? {};
    const scopeFilters = [
      is('patrolOverviewId', patrolOverviewId),
      { name: 'state', value: state },
      is('type', type),
      is('enable', true),
    ];
    const query = { page, ...PAGE, ...more, filters: [...scopeFilters, ...filters], areaIds };
    return this.post(`/v1/patrol/search/${school ? 'school' : 'mine'}`, query);
  }

  async countOpen(scope: TaskScope, conditions?: TaskConditions): Promise<Reply<{ NEW?: number } | null>> {
    if (conditions) {
      const reply = await pageOf(this.tasks(scope, 'NEW', conditions, 0, { size: 1 }));
      return reply.ok ? { ok: true, data: { NEW: reply.data.total } } : reply;
    }
    const { type, school, patrolOverviewId } = scope;
    const url = `/v1/patrol/count/${school ? 'school' : 'mine'}`;
    const reply = await this.post<{ NEW?: number } | null>(url, { type, patrolOverviewId });
    return reply.ok ? { ok: true, data: withNumbers(reply.data, ['NEW']) } : reply;
  }

  countCycles(): Promise<Reply<{ my?: CycleCounts; school?: CycleCounts } | null>> {
    return this.post('/v1/patrol/anytime/count');
  }

  private post<T>(url: string, body: unknown = {}): Promise<Reply<T>> {
    return this.api.module('patrol_url', url, body);
  }
}

function periodFilters(day: number, type: PatrolCycle): SearchFilter[] {
  const [from, until] = {
    DAY: [day, midnight(day, 1)],
    SPECIAL: [day, midnight(day, 1)],
    WEEK: [monday(day), midnight(monday(day), 7)],
    MONTH: [firstOfMonth(day), firstOfMonth(day, 1)],
  }[type] as [number, number];
  return [
    { name: 'startDate', op: '>=', value: from },
    { name: 'startDate', op: '<=', value: until - 1 },
  ];
}
