import { NAMELESS } from '../../core/texts/texts';
import type { Figure } from './school-figures';

/** The number of all items, the numbers of items by condition, and the percentage of faulty ones (`rate`). */
export type Counts = Record<'total' | 'used' | 'faulty' | 'expired' | 'rate', number>;

/** A place with the counts of one kind of device. */
export interface StoragePlace {
  areaId?: string;
  name: string;
  counts: Counts;
}

/** A kind of device, with the counts of its items in all places. */
export interface Device {
  id: string;
  name: string;
  counts: Counts;
  places: StoragePlace[];
  folded?: boolean;
}

/** Counts under the names that the services use. */
export interface CountsReply {
  totalNumber?: Figure;
  countNumber?: Figure;
  sumNumber?: Figure;
  amountNumber?: Figure;
  usingNumber?: Figure;
  normalNumber?: Figure;
  exceptionNumber?: Figure;
  faultNumber?: Figure;
  expiredNumber?: Figure;
  failureRate?: Figure;
}

export interface PlaceReply extends CountsReply {
  id?: string;
  /** The id of the kind of device. If missing, `id` contains it. */
  deviceId?: string;
  name?: string;
  areaId?: string;
  area?: { name?: string };
}

export function countsOf(reply: CountsReply): Counts {
  const { totalNumber, countNumber, sumNumber, amountNumber, usingNumber, normalNumber } = reply;
  return {
    total: Number(totalNumber ?? countNumber ?? sumNumber ?? amountNumber ?? 0),
    used: Number(usingNumber ?? normalNumber ?? 0),
    faulty: Number(reply.exceptionNumber ?? reply.faultNumber ?? 0),
    expired: Number(reply.expiredNumber ?? 0),
    rate: Number(reply.failureRate ?? 0),
  };
}

export function placeOf(reply: PlaceReply): StoragePlace {
  return { areaId: reply.areaId, name: reply.area?.name || '-', counts: countsOf(reply) };
}

/** Returns each device with its places, in the order of the reply. */
export function devicesOf(replies: readonly PlaceReply[]): Device[] {
  const devices = new Map<string, Device>();
  for (const reply of replies) {
    const id = `${reply.deviceId ?? reply.id}`;
    const place = placeOf(reply);
    const device = devices.get(id) ?? { id, name: reply.name || NAMELESS, counts: countsOf({}), places: [] };
    device.places.push(place);
    for (const key of Object.keys(device.counts) as (keyof Counts)[]) device.counts[key] += place.counts[key];
    devices.set(id, device);
  }
  return [...devices.values()];
}

export function onlyWith(key: keyof Counts, devices: readonly Device[]): Device[] {
  return devices
    .map((device) => ({ ...device, places: device.places.filter(({ counts }) => counts[key] > 0) }))
    .filter(({ places }) => places.length);
}
