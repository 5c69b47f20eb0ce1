import { Injectable, inject, type WritableSignal } from '@angular/core';
import {
  ApiService,
  UNREADABLE,
  reasonOf,
  type PagedRows,
  type Reply,
  type SearchFilter,
} from '../../core/requests/api.service';
import type { Once } from '../../core/requests/once';
import { pathSegment } from '../../core/texts/texts';
import type { TimeValue } from '../../core/texts/times';
import { held, include, saySame, sent, withChanges, type Entries, type StoredMaintenance } from './entries';

/** The record of one semester. */
export interface Ledger {
  id: string;
  name?: string;
  semesterId?: string;
  semesterName?: { name?: string };
  /** A reported one stays as it is. */
  reportState?: 'NEW' | 'REPORTED';
  author?: { name?: string };
  updateTime?: TimeValue;
}

/** What is sent of a record, always with all its entries. */
export interface LedgerBody {
  semesterId?: string;
  name?: string;
  /** Only of one that begins here. */
  reportState?: 'NEW';
  entries: Entries;
}

/** Where a record stands while its user works on it. */
export interface LedgerWork {
  /** Nothing until the record has begun. */
  id: WritableSignal<string | undefined>;
  /** Its entries when they were read or begun. */
  read: WritableSignal<Entries>;
  /** All that was sent since. */
  tried: Entries[];
  /** Whether the record was begun on this page. */
  begun?: boolean;
}

export const ALREADY_REPORTED = '本学期已上报，请勿重复填写';
const TAKEN = { ok: false, refused: true, status: 0, message: ALREADY_REPORTED } as const;
const TOO_LATE = { ...TAKEN, message: '本学期已上报，之后的修改未能保存' };

/** The codes of a service for a missing right. */
const NO_RIGHT = [1004, 1104];

const KIND = 'WATERMAINTAIN';
const LEDGER = '/v1/waterledger';

@Injectable({ providedIn: 'any' })
export class LedgerService {
  private readonly api = inject(ApiService);

  async list(state: SearchFilter, page: number, size = 10): Promise<Reply<PagedRows<Ledger> | null>> {
    const filters = [state, { name: 'type', op: '=', value: KIND }];
    const query = { page, size, sort: 'updateTime DESC', filters };
    const reply = await this.post<PagedRows<Ledger> | null>('/search', query);
    return reply.ok || !reply.refused ? reply : { ...reply, message: '获取数据失败' };
  }

  /** The record that the school has of a semester, in whatever state. */
  async ofSemester(id: string): Promise<Reply<Ledger | undefined>> {
    const reply = await this.list({ name: 'semesterId', op: '=', value: id }, 0, 1);
    if (!reply.ok) return reply;
    const { total = 0, rows = [] } = reply.data ?? {};
    return { ok: true, data: total > 0 ? (rows[0] ?? { id: '' }) : undefined };
  }

  semesters(): Promise<Reply<{ id: string; name?: string }[]>> {
    return this.api.businessRows(`${LEDGER}/semester`, 'water_url');
  }

  read(id: string): Promise<Reply<Ledger | undefined>> {
    return this.api.businessGet(`${LEDGER}/${pathSegment(id)}/read`, {}, 'water_url');
  }

  async entries(id: string): Promise<Reply<Entries>> {
    const unread = '获取设施设备信息失败';
    const path = `/v1/watermaintainrecord/${pathSegment(id)}`;
    const reply = await this.api.businessGet<StoredMaintenance[] | undefined>(path, {}, 'water_url');
    if (!reply.ok) return { ...reply, message: reasonOf(reply, unread) };
    // Taken for an empty list, it would replace what is stored.
    if (!reply.data) return { ok: false, refused: true, status: 0, message: unread };
    return { ok: true, data: reply.data.map(held) };
  }

  /**
   * Puts a record aside, or submits it, with what colleagues have made of it meanwhile; a new one is begun first. Of a
   * semester there is only one: what got lost is gone on with, and a colleague's is not replaced.
   */
  keep(how: 'save' | 'submit', body: LedgerBody, work: LedgerWork): Once<Entries> {
    const { id, read, tried } = work;
    const mine = body.entries;
    const changed = (now: Entries) => withChanges(now, { read: read(), mine, tried });
    return {
      send: async () => {
        tried.push(mine);
        if (!id()) {
          const begun = await this.send<{ id: string } | undefined>('/create', body);
          if (!begun.ok) return begun;
          if (!begun.data?.id) return UNREADABLE;
          work.begun = true;
          id.set(begun.data.id);
          read.set(mine);
          return how === 'save' ? { ok: true, data: mine } : this.write('submit', begun.data.id, body);
        }
        const now = await this.entries(id()!);
        // Users who may report but not read can still submit a record of their own.
        if (!now.ok && work.begun && NO_RIGHT.includes(now.status)) return this.write(how, id()!, body);
        if (!now.ok) return now;
        return this.write(how, id()!, { ...body, entries: changed(now.data) });
      },
      find: async () => {
        const found = await (id() ? this.read(id()!) : this.ofSemester(body.semesterId!));
        if (!found.ok) return found;
        if (!found.data) return undefined;
        const now = await this.entries(found.data.id);
        if (!now.ok) return now;
        // A colleague may have added to what arrived.
        const isFrom = (entries: Entries) => (entries.length ? include(now.data, entries) : !now.data.length);
        if (!id() && !tried.some(isFrom)) return TAKEN;
        id.set(found.data.id);
        const isThere = saySame(changed(now.data), now.data);
        if (found.data.reportState === 'REPORTED') return isThere ? now : TOO_LATE;
        return how === 'save' && isThere ? now : undefined;
      },
    };
  }

  private async write(how: 'save' | 'submit', id: string, body: LedgerBody): Promise<Reply<Entries>> {
    const reply = await this.send(`/${pathSegment(id)}/${how === 'save' ? 'tempsave' : how}`, body);
    return reply.ok ? { ok: true, data: body.entries } : reply;
  }

  private async send<T>(path: string, { entries, ...body }: LedgerBody): Promise<Reply<T>> {
    const reply = await this.post<T>(path, { ...body, type: KIND, insertList: entries.map(sent) });
    return reply.ok ? reply : { ...reply, message: reasonOf(reply, ALREADY_REPORTED) };
  }

  private post<T>(path: string, args: unknown): Promise<Reply<T>> {
    return this.api.businessPost(LEDGER + path, args, 'water_url');
  }
}
