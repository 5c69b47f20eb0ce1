import { Injectable, inject } from '@angular/core';
import type { Attachment, Offered, Told } from '../../components/fields/field';
import { ApiService, listOf, plain, type PageResult, type Reply } from '../../core/api.service';
import { HttpService } from '../../core/http.service';
import { pathSegment } from '../../core/texts';
import type { SafetyKind } from './safety-kind';

export type Id = number | string;

/** What every kind of record has; the rest is told by the fields of its kind. */
export interface SafetyRecord extends Told {
  id: Id;
  /** 0 for a draft, 1 once submitted, 2 when it was returned; some come as texts. */
  state: Id;
  /** In seconds. */
  startTime?: number;
  createTime?: number;
  createBy?: Id;
  fileList?: readonly Attachment[];
}

/** The records of a year; `words` and `type` are there once the user has searched, and may be empty. */
export interface Search {
  year: number;
  words?: string;
  type?: Id;
}

/** Whose records, and in which state; an empty one is any. */
export interface Own {
  member: string;
  state: string;
}

@Injectable({ providedIn: 'any' })
export class SafetyRecordService {
  private readonly api = inject(ApiService);
  private readonly http = inject(HttpService);

  /** What the school has submitted, or the user's own records. */
  list(
    { path, types, unsorted }: SafetyKind,
    { year, words, type }: Search,
    page: number,
    own?: Own,
  ): Promise<Reply<PageResult<SafetyRecord>>> {
    const searched = words !== undefined;
    const query = {
      time: year,
      ...(!own && { state: 1 }),
      ...(own && searched && { state: own.state }),
      ...(searched && { keywords: words, ...(types && { workTypeId: type }) }),
      ...((own || searched) && { createBy: own?.member ?? '' }),
      page,
      ...(searched && { size: 10 }),
      ...(own && unsorted && { sort: 'createTime DESC' }),
    };
    return plain(this.api.businessGet(`${path}/page`, query));
  }

  read({ path }: SafetyKind, id: Id): Promise<Reply<SafetyRecord | undefined>> {
    return plain(this.api.businessGet(`${path}/${pathSegment(id)}`));
  }

  /** Without an id it is a new record, which gets one. */
  save({ path }: SafetyKind, id: Id | undefined, record: Told): Promise<Reply<{ id: Id } | undefined>> {
    if (id === undefined) return plain(this.api.businessPost(path, record));
    return plain(this.api.businessPost(path, { id, ...record }, '', 'put'));
  }

  remove({ path }: SafetyKind, ids: readonly Id[]): Promise<Reply<unknown>> {
    return this.api.businessPost(`${path}/removeByIds`, ids, '', 'put');
  }

  async types({ types }: SafetyKind): Promise<Reply<Offered[]>> {
    if (!types) return { ok: true, data: [] };
    const reply = await listOf(this.api.businessGet<{ id: string; type?: string }[]>(types));
    return reply.ok ? { ok: true, data: reply.data.map(({ id, type }) => ({ id, name: type })) } : reply;
  }

  /** Where the platform writes what the school has submitted into a sheet. */
  listSheet({ path, types }: SafetyKind, { year, words = '', type = '' }: Search): string {
    const typed = types ? `&typeId=${encodeURIComponent(type)}` : '';
    return this.sheet(`${path}/exportToList?year=${year}&state=1&keywords=${encodeURIComponent(words)}${typed}`);
  }

  recordSheet({ path }: SafetyKind, id: Id): string {
    return this.sheet(`${path}/exportTodetail/${pathSegment(id)}`);
  }

  private sheet(url: string): string {
    return this.http.getVelmarUrl() + this.http.appendDomainToken(url);
  }
}
