import { Injectable, inject } from '@angular/core';
import type { RecordData } from '../../components/fields/field';
import { ProfileService } from '../../core/profile.service';
import {
  ApiService,
  listOf,
  pageOf,
  type PagedRows,
  type Reply,
  type SearchFilter,
} from '../../core/requests/api.service';
import { MOVED_ON, holds, madeSince, type Once } from '../../core/requests/once';
import { pathSegment, sameId, strUrlToList } from '../../core/texts/texts';
import { isLeftSo, type RecordKind, type RecordList, type Stage } from './record-kind';

/** What every kind of record has; the rest is told by the fields of its kind. */
export interface SchoolRecord extends RecordData {
  id: string;
  state: string;
  description: string;
  domain: string;
  createTime: number | string;
  createBy?: string;
  creator?: { name?: string };
  images?: string;
  audio?: string | null;
  areaId?: string;
  area?: { name?: string };
  school?: { name?: string };
}

/** Pages of the lists. */
const page10 = { size: 10, sort: 'updateTime DESC' };

@Injectable({ providedIn: 'any' })
export class RecordService {
  private readonly api = inject(ApiService);
  private readonly profile = inject(ProfileService);

  /** Reports; a quick report has all its stages behind it. */
  create(kind: RecordKind, body: RecordData, quick: boolean): Once<unknown, RecordData> {
    const times = Object.fromEntries(kind.stages.map(({ time = '' }) => [time, undefined]));
    const own: SearchFilter = { name: 'createBy', op: '=', value: this.profile.currentRet()?.domainUserId };
    const isSame = ({ areaId, ...record }: SchoolRecord, sent: RecordData) =>
      this.profile.isMine(record.createBy) &&
      holds(record, sent, ['description', 'images', 'audio', 'equipmentId']) &&
      // A device may stand nowhere, and of several areas a record has one.
      (!areaId || !sent['areaIds'].length || sent['areaIds'].some((id: string) => sameId(id, areaId)));
    return {
      entered: { ...body, ...times },
      send: () => this.post(kind, quick ? '/quick/create' : '/create', body),
      find: (lost) => madeSince(this.search(kind, kind.lists[0], [own], 0), lost, isSame),
    };
  }

  /** Nothing for a record that is gone. */
  read(kind: RecordKind, id: string): Promise<Reply<SchoolRecord | undefined>> {
    return this.post(kind, `/${pathSegment(id)}/read`);
  }

  /** Takes a record on by the next of these stages, or quickly through all of them, with what was entered there. */
  take(
    kind: RecordKind,
    seen: SchoolRecord,
    stages: readonly Stage[],
    entered: RecordData,
    quick: boolean,
  ): Once<unknown> {
    const images = seen.images ? { imgList: strUrlToList(seen.images) } : {};
    const [step, body] = quick ? ['deal', { ...seen, ...images, ...entered }] : [stages[0]?.name, entered];
    return {
      send: () => this.post(kind, `/${pathSegment(seen.id)}/${step}`, body),
      find: async () => {
        const now = await this.read(kind, seen.id);
        if (!now.ok || (now.data && isLeftSo(now.data, seen, stages, entered))) return now;
        return now.data?.['updateTime'] === seen['updateTime'] ? undefined : MOVED_ON;
      },
    };
  }

  /** What happened to a record, in the order of the service. */
  history(kind: RecordKind, id: string): Promise<Reply<RecordData[]>> {
    return listOf(this.post(kind, kind.history.replace(':id', pathSegment(id))));
  }

  /** What waits for the user in some states, in all schools. */
  todo(kind: RecordKind, states: readonly string[], page: number): Promise<Reply<PagedRows<SchoolRecord>>> {
    return this.post(kind, '/search/todo', { page, ...page10, ...within(states) });
  }

  async countTodo(kind: RecordKind, states: readonly string[]): Promise<number | undefined> {
    const reply = await pageOf<unknown>(this.post(kind, '/search/todo', { size: 1, ...within(states) }));
    return reply.ok ? reply.data.total : undefined;
  }

  search(
    kind: RecordKind,
    { path }: RecordList,
    filters: SearchFilter[],
    page: number,
  ): Promise<Reply<PagedRows<SchoolRecord>>> {
    return this.post(kind, path, { page, ...page10, filters });
  }

  private post<T>({ service, path }: RecordKind, url: string, body: RecordData = {}): Promise<Reply<T>> {
    return this.api.module(service, path + url, body);
  }
}

function within(states: readonly string[]) {
  return { state: states.join(','), filters: [{ name: 'state', op: 'in', value: states }] };
}
