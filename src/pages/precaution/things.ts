import { NAMELESS } from '../../core/texts/texts';
import type { Figure } from './school-figures';

/** How many things there are in all, how many in which condition, and what percentage is faulty. */
export type Counts = Record<'total' | 'used' | 'faulty' | 'expired' | 'rate', number>;

/** Things of one kind at one place. */
export interface StoragePlace {
  areaId?: string;
  name: string;
  counts: Counts;
}

/** Things of one kind, and all their places. */
export interface Device {
  id: string;
  name: string;
  counts: Counts;
  places: StoragePlace[];
  /** The user doesn't want to see its places. */
  folded?: boolean;
}

/** The services' own names for what they count. */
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
  /** Of a technical device; equipment has it as `id`. */
  deviceId?: string;
  name?: string;
  areaId?: string;
  area?: { name?: string };
}

/** What an answer leaves out is 0. */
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

/** Each device with its places, in the order of the answer. */
export function devicesOf(replies: readonly PlaceReply[]): Device[] {
  const devices = new Map<string, Device>();
  for (const reply of replies) {
    const id = `${reply.deviceId ?? reply.id}`;
    const place = placeOf(reply);
    const device = devices.get(id) ?? { id, name: reply.name || NAMELESS, counts: countsOf({}), places: [] };
    device.places.push(place);
    for (const of of Object.keys(device.counts) as (keyof Counts)[]) device.counts[of] += place.counts[of];
    devices.set(id, device);
  }
  return [...devices.values()];
}

/** What is left of a list for whoever looks for faulty things, or for expired ones. */
export function onlyWith(of: keyof Counts, devices: readonly Device[]): Device[] {
  return devices
    .map((device) => ({ ...device, places: device.places.filter(({ counts }) => counts[of] > 0) }))
    .filter(({ places }) => places.length);
}
