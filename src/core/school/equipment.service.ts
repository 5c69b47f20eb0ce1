import { Injectable, inject } from '@angular/core';
import { OPEN_RECORDS } from '../features/features';
import { ProfileService } from '../profile.service';
import { ApiService, listOf, type PagedRows, type Reply, type SearchFilter } from '../requests/api.service';
import { pathSegment } from '../texts/texts';
import type { SchoolArea } from './school-area';

/** A kind of device that the school has: a named model, of which there are any number of units. */
export interface Device {
  id: string;
  name: string;
  model?: string;
  type?: string;
  /** The technical system that a device of the type TECHNICAL belongs to. */
  system?: string | null;
}

export type Place = Pick<SchoolArea, 'id' | 'name'>;

/** One device of a kind, as it hangs on the wall. */
export interface DeviceItem {
  id: string;
  code?: string;
  deviceId: string;
  device?: Device;
  type?: string;
  state?: string;
  area?: Place;
  /** Photos, joined by ",". */
  images?: string;
}

/** A unit under the name of its kind: what a repair is about. */
export interface PickedDevice extends Partial<DeviceItem> {
  id: string;
  name?: string;
}

/** One repair of a unit. */
export interface Repair {
  id: string;
  description?: string;
  state?: string;
  createTime?: string | number;
  equipmentId?: string;
}

/** The devices of the current school. */
@Injectable({ providedIn: 'any' })
export class EquipmentService {
  private readonly api = inject(ApiService);
  private readonly profile = inject(ProfileService);

  /** All kinds at once, the newest first. */
  allKinds(): Promise<Reply<Device[]>> {
    const all = { size: 20000, page: 0, sort: 'createTime DESC' };
    return listOf(this.api.module('equipment_url', '/v1/device/search', all));
  }

  kinds(page: number, filters: SearchFilter[]): Promise<Reply<PagedRows<Device>>> {
    return this.api.module('equipment_url', '/v1/device/search', { page, ...newest, filters });
  }

  /** The kinds that an area has units of. */
  kindsOf({ id }: Place): Promise<Reply<Device[]>> {
    const school = pathSegment(this.profile.currentRet()?.domain ?? '');
    return listOf(this.api.module('equipment_public', `/v1/device/${school}/${pathSegment(id)}/list`, {}, false));
  }

  /** The units of one kind. */
  units(
    { id }: Device,
    page: number,
    filters: SearchFilter[],
    size = newest.size,
  ): Promise<Reply<PagedRows<DeviceItem>>> {
    const query = { page, ...newest, size, filters };
    return this.api.module('equipment_url', `/v1/device/item/search/by/${pathSegment(id)}`, query);
  }

  /** Units of any kind. */
  allUnits(page: number, filters: SearchFilter[]): Promise<Reply<PagedRows<DeviceItem>>> {
    return this.api.module('equipment_url', '/v1/device/item/search', { page, ...newest, filters });
  }

  /** The unit behind a scanned code. */
  unit(identity: string): Promise<Reply<DeviceItem | null>> {
    return this.api.module('equipment_url', `/v1/device/item/${pathSegment(identity)}/readByIdentity`);
  }

  /** How a kind came to the school, in a record of the service's own form. */
  project(deviceId: string): Promise<Reply<object | null>> {
    return this.api.module('equipment_url', `/v1/device/${pathSegment(deviceId)}/project`);
  }

  /** The repairs of a unit so far. */
  repairs(unitId: string): Promise<Reply<Repair[]>> {
    return listOf(this.api.module('equipment_url', `/v1/device/item/${pathSegment(unitId)}/history`));
  }

  /** The repair of a unit that isn't finished yet; "" for none. */
  async openRepair(unitId: string): Promise<Reply<string>> {
    const reply = await listOf<Repair>(this.api.module('equipment_url', '/v1/repair/search/todo', OPEN_RECORDS));
    if (!reply.ok) return reply;
    return { ok: true, data: reply.data.find(({ equipmentId }) => equipmentId === unitId)?.id ?? '' };
  }

  /** The technical system that a device belongs to. */
  system(id: string): Promise<Reply<object | null>> {
    return this.api.module('equipment_url', `/v1/technicalsystem/${pathSegment(id)}/read`);
  }
}

const newest = { size: 15, sort: 'createTime DESC' };
