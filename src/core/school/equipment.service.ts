import { Injectable, inject } from '@angular/core';
import { OPEN_RECORDS } from '../features/features';
import { ProfileService } from '../profile.service';
import { ApiService, listOf, type PagedRows, type Reply, type SearchFilter } from '../requests/api.service';
import { pathSegment, sameId } from '../texts/texts';
import type { SchoolArea } from './school-area';

/** A kind of device, such as a model of fire extinguisher. */
export interface Device {
  id: string;
  name: string;
  model?: string;
  type?: string;
  /** The id of the device's technical system. Only for the type TECHNICAL. */
  system?: string | null;
}

export type Place = Pick<SchoolArea, 'id' | 'name'>;

/** One unit of a kind of device. */
export interface DeviceItem {
  id: string;
  code?: string;
  deviceId: string;
  device?: Device;
  type?: string;
  state?: string;
  area?: Place;
  /** Addresses of photos, joined by ",". */
  images?: string;
}

/** The unit that a repair is about, with the name of its kind. */
export interface PickedDevice extends Partial<DeviceItem> {
  id: string;
  name?: string;
}

export interface Repair {
  id: string;
  description?: string;
  state?: string;
  createTime?: string | number;
  equipmentId?: string;
}

const DEFAULT_PAGE = { size: 15, sort: 'createTime DESC' };

/** The devices of the selected school. */
@Injectable({ providedIn: 'any' })
export class EquipmentService {
  private readonly api = inject(ApiService);
  private readonly profile = inject(ProfileService);

  allKinds(): Promise<Reply<Device[]>> {
    const all = { size: 20000, page: 0, sort: 'createTime DESC' };
    return listOf(this.api.module('equipment_url', '/v1/device/search', all));
  }

  kinds(page: number, filters: SearchFilter[]): Promise<Reply<PagedRows<Device>>> {
    return this.api.module('equipment_url', '/v1/device/search', { page, ...DEFAULT_PAGE, filters });
  }

  kindsOf({ id }: Place): Promise<Reply<Device[]>> {
    const school = pathSegment(this.profile.currentRet()?.domain ?? '');
    return listOf(this.api.module('equipment_public', `/v1/device/${school}/${pathSegment(id)}/list`, {}, false));
  }

  units(
    { id }: Device,
    page: number,
    filters: SearchFilter[],
    size = DEFAULT_PAGE.size,
  ): Promise<Reply<PagedRows<DeviceItem>>> {
    const query = { page, ...DEFAULT_PAGE, size, filters };
    return this.api.module('equipment_url', `/v1/device/item/search/by/${pathSegment(id)}`, query);
  }

  allUnits(page: number, filters: SearchFilter[]): Promise<Reply<PagedRows<DeviceItem>>> {
    return this.api.module('equipment_url', '/v1/device/item/search', { page, ...DEFAULT_PAGE, filters });
  }

  /** `identity` is the unit's id in the scanned code. */
  unit(identity: string): Promise<Reply<DeviceItem | null>> {
    return this.api.module('equipment_url', `/v1/device/item/${pathSegment(identity)}/readByIdentity`);
  }

  /** Returns the project in which the school acquired a kind of device. */
  project(deviceId: string): Promise<Reply<object | null>> {
    return this.api.module('equipment_url', `/v1/device/${pathSegment(deviceId)}/project`);
  }

  repairs(unitId: string): Promise<Reply<Repair[]>> {
    return listOf(this.api.module('equipment_url', `/v1/device/item/${pathSegment(unitId)}/history`));
  }

  /** Returns the id of the unit's open repair, or "". */
  async openRepair(unitId: string): Promise<Reply<string>> {
    const reply = await listOf<Repair>(this.api.module('equipment_url', '/v1/repair/search/todo', OPEN_RECORDS));
    if (!reply.ok) return reply;
    return { ok: true, data: reply.data.find(({ equipmentId }) => sameId(equipmentId, unitId))?.id ?? '' };
  }

  system(id: string): Promise<Reply<object | null>> {
    return this.api.module('equipment_url', `/v1/technicalsystem/${pathSegment(id)}/read`);
  }
}
