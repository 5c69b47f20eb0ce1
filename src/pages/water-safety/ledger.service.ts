import { Injectable, inject, type WritableSignal } from '@angular/core';
import {
  ApiService,
  UNREADABLE,
  reasonOf,
  refusedBecause,
  type PagedRows,
  type Reply,
  type SearchFilter,
} from '../../core/requests/api.service';
import type { Once } from '../../core/requests/once';
import { pathSegment } from '../../core/texts/texts';
import type { TimeValue } from '../../core/texts/times';
import {
  containsAll,
  fromStored,
  haveSameContent,
  toRequest,
  withChanges,
  type Entries,
  type StoredMaintenance,
} from './entries';

/** The maintenance record of a semester. */
export interface Ledger {
  id: string;
  name?: string;
  semesterId?: string;
  semesterName?: { name?: string };
  /** Reported records can't be changed. */
  reportState?: 'NEW' | 'REPORTED';
  author?: { name?: string };
  updateTime?: TimeValue;
}

/** `entries` replaces all stored entries. */
export interface LedgerBody {
  semesterId?: string;
  name?: string;
  /** Only for a new record. */
  reportState?: 'NEW';
  entries: Entries;
}

/** The state of a record while the user edits it. */
export interface LedgerWork {
  /** Undefined until the service has created the record. */
  id: WritableSignal<string | undefined>;
  /** The entries when the record was last loaded or created. */
  original: WritableSignal<Entries>;
  sentVersions: Entries[];
  isCreatedByPage?: boolean;
}

export const ALREADY_REPORTED = '本学期已上报，请勿重复填写';
const SEMESTER_TAKEN = refusedBecause(ALREADY_REPORTED);
const TOO_LATE = { ...SEMESTER_TAKEN, message: '本学期已上报，之后的修改未能保存' };

const NO_RIGHT_CODES = [1004, 1104];

const KIND = 'WATERMAINTAIN';
const LEDGER = '/v1/waterledger';

@Injectable({ providedIn: 'any' })
export class LedgerService {
  private readonly api = inject(ApiService);

  async list(filter: SearchFilter, page: number, size = 10): Promise<Reply<PagedRows<Ledger> | null>> {
    const filters = [filter, { name: 'type', op: '=', value: KIND }];
    const query = { page, size, sort: 'updateTime DESC', filters };
    const reply = await this.post<PagedRows<Ledger> | null>('/search', query);
    return reply.ok || !reply.refused ? reply : { ...reply, message: '获取数据失败' };
  }

  /** Returns the school's record of a semester, in any state. */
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
    // Missing data must not count as an empty list: the next save would then delete the stored entries.
    if (!reply.data) return refusedBecause(unread);
    return { ok: true, data: reply.data.map(fromStored) };
  }

  /**
   * Saves or submits a record, and creates it first if it is new. Keeps what colleagues have changed since the record
   * was loaded.
   *
   * Each semester can have only one record. If a colleague has created it meanwhile, the entries are added to it, unless
   * it is already reported.
   */
  store(how: 'save' | 'submit', body: LedgerBody, work: LedgerWork): Once<Entries> {
    const { id, original, sentVersions } = work;
    const mine = body.entries;
    const merged = (now: Entries) => withChanges(now, { original: original(), mine, sentVersions });
    return {
      send: async () => {
        sentVersions.push(mine);
        if (!id()) {
          const created = await this.send<{ id: string } | undefined>('/create', body);
          if (created.ok) {
            if (!created.data?.id) return UNREADABLE;
            work.isCreatedByPage = true;
            id.set(created.data.id);
            original.set(mine);
            return how === 'save' ? { ok: true, data: mine } : this.write('submit', created.data.id, body);
          }
          // A colleague may have created the record since the user chose the semester.
          const existing = created.refused ? await this.ofSemester(body.semesterId!) : created;
          if (!existing.ok) return existing.refused ? created : existing;
          if (!existing.data?.id || existing.data.reportState === 'REPORTED') return created;
          id.set(existing.data.id);
        }
        const now = await this.entries(id()!);
        // Users without the right to read can still save a record that this page has created.
        if (!now.ok && work.isCreatedByPage && NO_RIGHT_CODES.includes(now.status)) return this.write(how, id()!, body);
        if (!now.ok) return now;
        return this.write(how, id()!, { ...body, entries: merged(now.data) });
      },
      find: async () => {
        const found = await (id() ? this.read(id()!) : this.ofSemester(body.semesterId!));
        if (!found.ok) return found;
        if (!found.data) return undefined;
        const now = await this.entries(found.data.id);
        if (!now.ok) return now;
        // If the record contains all entries of a sent version, this page created it. Colleagues may have added more.
        const isIncluded = (entries: Entries) => (entries.length ? containsAll(now.data, entries) : !now.data.length);
        const isReported = found.data.reportState === 'REPORTED';
        if (isReported && !id() && !sentVersions.some(isIncluded)) return SEMESTER_TAKEN;
        id.set(found.data.id);
        const isStored = haveSameContent(merged(now.data), now.data);
        if (isReported) return isStored ? now : TOO_LATE;
        return how === 'save' && isStored ? now : undefined;
      },
    };
  }

  private async write(how: 'save' | 'submit', id: string, body: LedgerBody): Promise<Reply<Entries>> {
    const reply = await this.send(`/${pathSegment(id)}/${how === 'save' ? 'tempsave' : how}`, body);
    return reply.ok ? { ok: true, data: body.entries } : reply;
  }

  private async send<T>(path: string, { entries, ...body }: LedgerBody): Promise<Reply<T>> {
    const reply = await this.post<T>(path, { ...body, type: KIND, insertList: entries.map(toRequest) });
    return reply.ok ? reply : { ...reply, message: reasonOf(reply, ALREADY_REPORTED) };
  }

  private post<T>(path: string, args: unknown): Promise<Reply<T>> {
    return this.api.businessPost(LEDGER + path, args, 'water_url');
  }
}
