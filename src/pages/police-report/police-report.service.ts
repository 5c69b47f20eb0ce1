import { Injectable, inject } from '@angular/core';
import { ApiService, listOf, type PagedRows, type Reply } from '../../core/requests/api.service';
import type { Time } from '../../core/texts/days';

/** What an officer has reported of a month. */
export interface WorkReport {
  id: string;
  reportDate?: Time;
  policeName?: string;
}

@Injectable({ providedIn: 'any' })
export class PoliceReportService {
  private readonly api = inject(ApiService);

  /** The school's name, as the police know it. */
  async school(): Promise<Reply<string>> {
    const url = '/v1/school/search';
    const reply = await listOf<{ name?: string }>(this.api.businessPost(url, {}, 'emergency_url'));
    return reply.ok ? { ok: true, data: reply.data[0]?.name ?? '' } : reply;
  }

  /** Newest first; without a year those of all years. */
  page(page: number, year?: string): Promise<Reply<PagedRows<WorkReport> | null>> {
    const query = { ...(year && { keyYear: year, size: 10 }), page, sort: 'createTime DESC' };
    return this.api.businessPost('/v1/pinspectionReport/search', query, 'pinspection_url');
  }
}
