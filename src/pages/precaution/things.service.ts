import { Injectable, inject } from '@angular/core';
import { ApiService, listOf, type Reply } from '../../core/requests/api.service';
import { pathSegment } from '../../core/texts/texts';
import { countsOf, devicesOf, placeOf, type Counts, type CountsReply, type Device, type PlaceReply } from './things';
import type { Branch, Column, ItemReply, System } from './things-branches';

type Failure = Extract<Reply<never>, { ok: false }>;

interface SystemReply extends CountsReply {
  id: string;
  sysName?: string;
}

const systemOf = (reply: SystemReply): System => ({
  id: reply.id,
  name: reply.sysName || '未填写',
  counts: countsOf(reply),
});

/** Treats status 1002 ("接口访问失败") like a lost reply, so that the page stays open. */
function unreached(reply: Failure): Failure {
  return Number(reply.status) === 1002 ? { ...reply, refused: false, message: '获取数据失败' } : reply;
}

/** The equipment and the technical systems of a school, with their places and conditions. */
@Injectable({ providedIn: 'any' })
export class ThingsService {
  private readonly api = inject(ApiService);

  async systems({ systems }: Branch): Promise<Reply<readonly System[]>> {
    if (systems) return { ok: true, data: systems };
    const reply = await this.list<SystemReply>('/v2/technical/findAllSystemList');
    return reply.ok ? { ok: true, data: reply.data.map(systemOf) } : reply;
  }

  /** Returns undefined if the service has no counts for the system. */
  async counts(branch: Branch, system: string): Promise<Reply<Counts | undefined>> {
    const reply = await this.post<CountsReply | null>(branch.counts(pathSegment(system)));
    return reply.ok ? { ok: true, data: reply.data ? countsOf(reply.data) : undefined } : unreached(reply);
  }

  /** Returns the devices of a system with their places. `search` filters by the names of devices and places. */
  async devices(branch: Branch, system: string, search?: string): Promise<Reply<Device[]>> {
    const path = branch.places(pathSegment(system));
    const more = search === undefined ? '' : `${path.includes('?') ? '&' : '?'}search=${encodeURIComponent(search)}`;
    const reply = await this.list<PlaceReply>(path + more);
    return reply.ok ? { ok: true, data: devicesOf(reply.data) } : unreached(reply);
  }

  /** Returns the device with all data about its places. */
  async device(branch: Branch, device: Device): Promise<Reply<Device>> {
    if (!branch.device) return { ok: true, data: device };
    const reply = await this.list<PlaceReply>(branch.device(pathSegment(device.id)));
    return reply.ok ? { ok: true, data: { ...device, places: reply.data.map(placeOf) } } : reply;
  }

  items(branch: Branch, condition: Column, device: string, areaId: string): Promise<Reply<ItemReply[]>> {
    return this.list(branch.items(pathSegment(device), condition) + encodeURIComponent(areaId));
  }

  private list<T>(url: string): Promise<Reply<T[]>> {
    return listOf(this.post<T[] | null>(url));
  }

  private post<T>(url: string): Promise<Reply<T>> {
    return this.api.businessPost<T>(url, {}, 'emergency_url');
  }
}
