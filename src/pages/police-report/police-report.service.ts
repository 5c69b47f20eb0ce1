import { Injectable, inject } from '@angular/core';
import { ApiService, listOf, type PagedRows, type Reply } from '../../core/requests/api.service';
import type { Time } from '../../core/texts/days';

/** An officer's report on one month. */
export interface WorkReport {
  id: string;
  reportDate?: Time;
  policeName?: string;
}

@Injectable({ providedIn: 'any' })
export class PoliceReportService {
  private readonly api = inject(ApiService);

  async schoolName(): Promise<Reply<string>> {
    const url = '/v1/school/search';
    const reply = await listOf<{ name?: string }>(this.api.businessPost(url, {}, 'emergency_url'));
    return reply.ok ? { ok: true, data: reply.data[0]?.name ?? '' } : reply;
  }

  /** Returns the reports of a year or, without `year`, of all years. Newest first. */
  page(page: number, year?: string): Promise<Reply<PagedRows<WorkReport> | null>> {
    const query = { ...(year && { keyYear: year, size: 10 }), page, sort: 'createTime DESC' };
    return this.api.businessPost('/v1/pinspectionReport/search', query, 'pinspection_url');
  }
}
