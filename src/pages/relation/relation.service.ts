import { Injectable, inject } from '@angular/core';
import { ApiService, type Reply } from '../../core/api.service';
import type { AreaTaskRow } from '../../core/qrcode.service';
import type { ApiKey } from '../../core/setting.service';
import { pathSegment } from '../../core/texts';

const CANCEL: Record<string, [service: ApiKey, records: string]> = {
  danger: ['danger_url', '/v1/danger'],
  equipment: ['equipment_url', '/v1/repair'],
  dispute: ['dispute_url', '/v1/dispute'],
};

@Injectable({ providedIn: 'any' })
export class RelationService {
  private readonly api = inject(ApiService);

  /** Takes back a report; the business platform wants the whole record for it. */
  revoke(row: AreaTaskRow): Promise<Reply<unknown>> {
    const { id, description, showTypeId } = row;
    const kind = CANCEL[showTypeId];
    if (kind) return this.api.module(kind[0], `${kind[1]}/${pathSegment(id)}/cancel`);
    const proccess = { reportId: id, recordState: 'CANCELED', description };
    return this.api.businessPost('/v1/app/bullyReport/reback', { ...row, state: 'CANCELED', proccess }, '', 'put');
  }
}
