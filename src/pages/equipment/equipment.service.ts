import { Injectable, inject } from '@angular/core';
import { ApiService, type PagedRows, type Reply } from '../../core/api.service';

/** A kind of device that the school has: a named model, of which there are any number of units. */
export interface Device {
  id: string;
  name: string;
  model?: string;
  type?: string;
}

@Injectable({ providedIn: 'root' })
export class EquipmentService {
  private readonly api = inject(ApiService);

  /** All kinds at once, the newest first. */
  allKinds(): Promise<Reply<PagedRows<Device>>> {
    return this.api.module('equipment_url', '/v1/device/search', { size: 20000, page: 0, sort: 'createTime DESC' });
  }
}
