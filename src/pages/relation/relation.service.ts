import { Injectable, inject } from '@angular/core';
import { ApiService, type Reply } from '../../core/api.service';
import type { AreaTaskRow } from '../../core/qrcode.service';
import type { ApiKey } from '../../core/setting.service';
import { pathSegment } from '../../core/texts';
import { refusalText } from '../../core/util.service';

const CANCEL: Record<string, [service: ApiKey, records: string]> = {
  danger: ['danger_url', '/v1/danger'],
  equipment: ['equipment_url', '/v1/repair'],
  dispute: ['dispute_url', '/v1/dispute'],
};

@Injectable({ providedIn: 'any' })
export class RelationService {
  private readonly api = inject(ApiService);

  /** Takes back a report. */
  revoke({ id, showTypeId }: AreaTaskRow): Promise<Reply<unknown>> {
    const kind = CANCEL[showTypeId];
    return kind ? this.api.module(kind[0], `${kind[1]}/${pathSegment(id)}/cancel`) : this.revokeWhole(id);
  }

  /** The business platform wants the whole record, as it is now: somebody may be working on it since the list was read. */
  private async revokeWhole(reportId: string): Promise<Reply<unknown>> {
    const reports = '/v1/app/bullyReport';
    const now = await this.api.businessGet<{ state: string; description?: string }>(
      `${reports}/${pathSegment(reportId)}`,
    );
    if (!now.ok) return now;
    if (now.data?.state !== 'CREATED') return { ok: false, refused: true, status: 409, message: refusalText(409) };
    const proccess = { reportId, recordState: 'CANCELED', description: now.data.description };
    return this.api.businessPost(`${reports}/reback`, { ...now.data, state: 'CANCELED', proccess }, '', 'put');
  }
}
