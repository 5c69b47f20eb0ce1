/*
 * Fetches the alarm groups and unwraps them. The reply's body has a `data` of its own; if either
 * is missing, the result is an empty list, while a failure is returned unchanged.
 */
import { Injectable, inject } from '@angular/core';
import { ApiService, type Reply } from '../../core/requests/api.service';

export interface AlarmGroup {
  groupName?: string;
  children?: { safetyName?: string; safetyNumber?: string }[];
}

@Injectable({ providedIn: 'any' })
export class AlarmService {
  private readonly api = inject(ApiService);

  async contacts(): Promise<Reply<AlarmGroup[]>> {
    const reply = await this.api.businessGet<{ data?: AlarmGroup[] } | null>('/v1/appapi/alarmgroups/page');
    return reply.ok ? { ok: true, data: reply.data?.data ?? [] } : reply;
  }
}
