/*
 * Asks the service for the school's patrol task counts in the given months.
 */
import { Injectable, inject } from '@angular/core';
import { ApiService, type Reply } from '../../../core/requests/api.service';

/** The numbers of the school's patrol tasks by month and state. */
export type MonthCounts = Record<string, { state: string; num: number }[]>;

@Injectable({ providedIn: 'any' })
export class PortalStatisticsService {
  private readonly api = inject(ApiService);

  async patrols(months: string[]): Promise<Reply<MonthCounts | null>> {
    const reply = await this.api.module<MonthCounts | null>('patrol_url', '/v1/patrol/countByMonth/school', months);
    // Only a refusal gets this fixed text; a reply that failed in another way keeps its own
    // message.
    return !reply.ok && reply.refused ? { ...reply, message: '查询失败' } : reply;
  }
}
