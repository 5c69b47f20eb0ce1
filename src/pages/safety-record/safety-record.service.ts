import { Injectable, inject, type WritableSignal } from '@angular/core';
import type { Attachment, Option, RecordData } from '../../components/fields/field';
import { ProfileService } from '../../core/profile.service';
import {
  ApiService,
  listOf,
  withRefusalText,
  refusedBecause,
  type PageResult,
  type Reply,
} from '../../core/requests/api.service';
import { HttpService } from '../../core/requests/http.service';
import { findDeleted, hasSameValues, findCreated, type LostAttempt, type Once } from '../../core/requests/once';
import { parseList } from '../../core/texts/loose';
import { pathSegment } from '../../core/texts/texts';
import { mToMs } from '../../core/texts/times';
import type { SafetyKind } from './safety-kind';

export type Id = number | string;

/** The fields that records of all kinds have. Times are epoch seconds. */
export interface SafetyRecord extends RecordData {
  id: Id;
  /** 0: draft, 1: submitted, 2: returned. */
  state: number | string;
  startTime?: number;
  createTime?: number;
  createBy?: Id;
  fileList?: readonly Attachment[];
}

/** `searchText` and `type` are undefined before the first search, and can be empty in a search. */
export interface Search {
  year: number;
  searchText?: string;
  type?: Id;
}

export const ALREADY_SUBMITTED = refusedBecause('记录已提交，不能再修改');

@Injectable({ providedIn: 'any' })
export class SafetyRecordService {
  private readonly api = inject(ApiService);
  private readonly http = inject(HttpService);
  private readonly profile = inject(ProfileService);

  /** Returns the school's submitted records or, with `own`, the user's records, if needed with the newest first. */
  list(
    { path, typesPath, unsorted }: SafetyKind,
    { year, searchText, type }: Search,
    page: number,
    own?: { state: string; newestFirst?: true },
  ): Promise<Reply<PageResult<SafetyRecord>>> {
    const searched = searchText !== undefined;
    const query = {
      time: year,
      ...(!own && { state: 1 }),
      ...(own && searched && { state: own.state }),
      ...(searched && { keywords: searchText, ...(typesPath && { workTypeId: type }) }),
      ...((own || searched) && { createBy: own ? this.profile.currentRet()?.domainUserId : '' }),
      page,
      ...(searched && { size: 10 }),
      ...((unsorted || own?.newestFirst) && own && { sort: 'createTime DESC' }),
    };
    return withRefusalText(this.api.businessGet(`${path}/page`, query));
  }

  read({ path }: SafetyKind, id: Id): Promise<Reply<SafetyRecord | undefined>> {
    return withRefusalText(this.api.businessGet(`${path}/${pathSegment(id)}`));
  }

  /**
   * Updates the record with the id `savedId`. If `savedId` is undefined, creates a record and stores the new id there.
   * After a lost reply, the next save updates the created record, unless it is already submitted.
   */
  save(kind: SafetyKind, savedId: WritableSignal<Id | undefined>, record: RecordData): Once<unknown, RecordData> {
    const { path } = kind;
    return {
      content: record,
      isUnique: savedId() !== undefined,
      send: async () => {
        const id = savedId();
        if (id !== undefined) return this.update(kind, id, record);
        const reply = await withRefusalText(this.api.businessPost<{ id: Id } | undefined>(path, record));
        if (reply.ok) savedId.set(reply.data?.id);
        return reply;
      },
      find: async (lost) => {
        const id = savedId();
        const found = await (id === undefined ? this.findNew(kind, lost) : this.read(kind, id));
        if (!found?.ok) return found;
        if (!found.data) return undefined;
        const isSubmitted = `${found.data.state}` === '1';
        // Submitted records can't be changed. If the form for a new record has changed since the lost attempt, `Once`
        // asks whether to submit the form as another record.
        if (id === undefined && isSubmitted) return found;
        savedId.set(found.data.id);
        if (isAsSent(found.data, record)) return found;
        return isSubmitted ? ALREADY_SUBMITTED : undefined;
      },
    };
  }

  /**
   * Updates a record. If attachments have no ids, first reads the ids that the service may have assigned since. Without
   * ids, the service would store these attachments again.
   */
  private async update(kind: SafetyKind, id: Id, record: RecordData): Promise<Reply<unknown>> {
    let files = parseList<Attachment>(record['fileList']);
    if (files.some((file) => !file.id)) {
      const stored = await this.read(kind, id);
      if (!stored.ok) return stored;
      const ids = new Map(parseList<Attachment>(stored.data?.fileList).map((file) => [file.fileUrl, file.id]));
      files = files.map((file) => ({ ...file, id: file.id || (ids.get(file.fileUrl) ?? file.id) }));
    }
    const body = { id, ...record, fileList: files };
    return withRefusalText(this.api.businessPost(kind.path, body, '', 'put'));
  }

  /**
   * Finds the record that a request with a lost reply has created. The service may list it under the year of its start
   * or under the year in which it was written.
   */
  private async findNew(kind: SafetyKind, lost: LostAttempt<RecordData>): Promise<Reply<SafetyRecord> | undefined> {
    const times = [mToMs(lost.contents[0]['startTime']), lost.sentAt];
    for (const year of new Set(times.map((time) => new Date(time).getFullYear()))) {
      const newest = this.list(kind, { year }, 1, { state: '', newestFirst: true });
      const found = await findCreated(newest, lost, isAsSent);
      if (found) return found;
    }
    return undefined;
  }

  /** The service deletes all records or none, so `find` checks only the first. */
  remove(kind: SafetyKind, ids: readonly Id[]): Once<unknown> {
    return {
      key: ids.join(),
      send: () => this.api.businessPost(`${kind.path}/removeByIds`, ids, '', 'put'),
      find: () =>
        findDeleted(this.read(kind, ids[0]!), this.list(kind, { year: new Date().getFullYear() }, 1, { state: '' })),
    };
  }

  async types({ typesPath }: SafetyKind): Promise<Reply<Option[]>> {
    if (!typesPath) return { ok: true, data: [] };
    const reply = await listOf(this.api.businessGet<{ id: string; type?: string }[]>(typesPath));
    return reply.ok ? { ok: true, data: reply.data.map(({ id, type }) => ({ id, name: type })) } : reply;
  }

  /** Returns the address of a sheet with the school's submitted records. */
  listSheet({ path, typesPath }: SafetyKind, { year, searchText = '', type = '' }: Search): string {
    const typeQuery = typesPath ? `&typeId=${encodeURIComponent(type)}` : '';
    return this.sheet(
      `${path}/exportToList?year=${year}&state=1&keywords=${encodeURIComponent(searchText)}${typeQuery}`,
    );
  }

  recordSheet({ path }: SafetyKind, id: Id): string {
    return this.sheet(`${path}/exportTodetail/${pathSegment(id)}`);
  }

  private sheet(url: string): string {
    return this.http.getVelmarUrl() + this.http.appendDomainToken(url);
  }
}

/**
 * Whether the record has the sent values. Ignores `share`, which users can't change, and the ids of files, which the
 * service assigns.
 */
function isAsSent(record: RecordData, sent: RecordData): boolean {
  const [stored, submitted] = [record, sent].map(({ share, fileList, ...values }): RecordData => {
    return {
      ...values,
      files: parseList<Attachment>(fileList)
        .map(({ fileUrl }) => fileUrl)
        .sort(),
    };
  });
  return hasSameValues(stored!, submitted!, Object.keys(submitted!));
}
