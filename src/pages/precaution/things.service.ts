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

/** The gateway couldn't reach the service: that is no refusal, and can be tried again. */
function unreached(reply: Failure): Failure {
  return Number(reply.status) === 1002 ? { ...reply, refused: false, message: '获取数据失败' } : reply;
}

/** What a school has for its safety: equipment and technical systems, how many, where and in which condition. */
@Injectable({ providedIn: 'any' })
export class ThingsService {
  private readonly api = inject(ApiService);

  async systems({ systems }: Branch): Promise<Reply<readonly System[]>> {
    if (systems) return { ok: true, data: systems };
    const reply = await this.list<SystemReply>('/v2/technical/findAllSystemList');
    return reply.ok ? { ok: true, data: reply.data.map(systemOf) } : reply;
  }

  /** Nothing where none are kept. */
  async counts(branch: Branch, system: string): Promise<Reply<Counts | undefined>> {
    const reply = await this.post<CountsReply | null>(branch.counts(pathSegment(system)));
    return reply.ok ? { ok: true, data: reply.data ? countsOf(reply.data) : undefined } : unreached(reply);
  }

  /** The devices of a system, or those that a search finds by their names and places. */
  async devices(branch: Branch, system: string, search?: string): Promise<Reply<Device[]>> {
    const path = branch.places(pathSegment(system));
    const more = search === undefined ? '' : `${path.includes('?') ? '&' : '?'}search=${encodeURIComponent(search)}`;
    const reply = await this.list<PlaceReply>(path + more);
    return reply.ok ? { ok: true, data: devicesOf(reply.data) } : unreached(reply);
  }

  /** A device with all that is known of its places. */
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
