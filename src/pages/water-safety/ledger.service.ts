import { formatDate } from '@angular/common';
import { Injectable, inject } from '@angular/core';
import {
  ApiService,
  UNREADABLE,
  reasonOf,
  type PagedRows,
  type Reply,
  type SearchFilter,
} from '../../core/api.service';
import { ProfileService } from '../../core/profile.service';
import { isNumber, pathSegment, strUrlToList } from '../../core/texts';
import type { TimeValue } from '../../core/times';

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

/** What was done to one device on one day. */
export interface Maintenance {
  deviceId?: string;
  deviceName?: string;
  /** "2026-09-01" */
  maintainDate: string;
  cleanType?: string;
  /** Which disinfectant, how strong. */
  cleanInfo?: string;
  clean?: string;
  /** What was replaced. */
  maintainDeviceName?: string;
  maintainDeviceCode?: string;
  /** Digits. */
  maintainDeviceNum?: string;
  /** Photos of its certificate. */
  fileUrls: readonly string[];
  /** Whether who replaced it holds a valid health certificate. */
  maintainerQuanlity?: string;
  maintainer?: string;
  checker?: string;
}

/** The service has its own forms of some fields. */
interface StoredMaintenance extends Omit<Maintenance, 'maintainDate' | 'maintainDeviceNum' | 'fileUrls'> {
  maintainDate?: TimeValue;
  maintainDeviceNum?: number;
  fileUrls?: { fileUrls?: string };
}

/** What is sent of a record, always with all its entries. */
export interface LedgerBody {
  semesterId?: string;
  name?: string;
  /** Only of one that begins here. */
  reportState?: 'NEW';
  entries: readonly Maintenance[];
}

export const ALREADY_REPORTED = '本学期已上报，请勿重复填写';

const KIND = 'WATERMAINTAIN';
const LEDGER = '/v1/waterledger';

@Injectable({ providedIn: 'any' })
export class LedgerService {
  private readonly api = inject(ApiService);
  private readonly profile = inject(ProfileService);
  /** The semester of a record that was begun, and nobody knows whether it has arrived. */
  private unsure?: string;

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

  async entries(id: string): Promise<Reply<Maintenance[]>> {
    const unread = '获取设施设备信息失败';
    const path = `/v1/watermaintainrecord/${pathSegment(id)}`;
    const reply = await this.api.businessGet<StoredMaintenance[] | undefined>(path, {}, 'water_url');
    if (!reply.ok) return { ...reply, message: reasonOf(reply, unread) };
    // Taken for an empty list, it would replace what is stored.
    if (!reply.data) return { ok: false, refused: true, status: 0, message: unread };
    return { ok: true, data: reply.data.map(held) };
  }

  /**
   * Begins the record of a semester that was `free`. If the answer gets lost, the next try looks for the record first,
   * and goes on with it: it may have arrived, but not with what was entered since.
   */
  async begin(body: LedgerBody, free: boolean): Promise<Reply<{ id: string; isComplete: boolean }>> {
    const { semesterId = '' } = body;
    if (this.unsure === semesterId) {
      const found = await this.ofSemester(semesterId);
      if (!found.ok) return found;
      // A colleague's is not to be replaced.
      const { id, reportState, author } = found.data ?? {};
      const isOwn = reportState === 'NEW' && author?.name === this.profile.currentRet()?.name;
      if (id && isOwn) return { ok: true, data: { id, isComplete: false } };
    }
    const reply = await this.send<{ id: string } | undefined>('/create', body);
    const id = reply.ok && reply.data?.id;
    this.unsure = free && !id && (reply.ok || !reply.refused) ? semesterId : undefined;
    if (!reply.ok) return reply;
    return id ? { ok: true, data: { id, isComplete: true } } : UNREADABLE;
  }

  submit(id: string, body: LedgerBody): Promise<Reply<unknown>> {
    return this.send(`/${pathSegment(id)}/submit`, body);
  }

  /** Puts a record aside. */
  save(id: string, body: LedgerBody): Promise<Reply<unknown>> {
    return this.send(`/${pathSegment(id)}/tempsave`, { ...body, reportState: undefined });
  }

  private async send<T>(path: string, { entries, ...body }: LedgerBody): Promise<Reply<T>> {
    const reply = await this.post<T>(path, { ...body, type: KIND, insertList: entries.map(sent) });
    return reply.ok ? reply : { ...reply, message: reasonOf(reply, ALREADY_REPORTED) };
  }

  private post<T>(path: string, args: unknown): Promise<Reply<T>> {
    return this.api.businessPost(LEDGER + path, args, 'water_url');
  }
}

function held({ maintainDate, maintainDeviceNum, fileUrls, ...entry }: StoredMaintenance): Maintenance {
  return {
    ...entry,
    maintainDate: maintainDate ? formatDate(maintainDate, 'yyyy-MM-dd', 'en') : '',
    maintainDeviceNum: `${maintainDeviceNum ?? ''}`,
    fileUrls: strUrlToList(fileUrls?.fileUrls),
  };
}

function sent(entry: Maintenance) {
  const { deviceId, deviceName, maintainDate, maintainDeviceNum, fileUrls, maintainer, checker } = entry;
  const { cleanType = '', cleanInfo = '', clean = '', maintainDeviceName = '', maintainDeviceCode = '' } = entry;
  return {
    ...{ deviceId, deviceName, maintainer, checker },
    ...{ cleanType, cleanInfo, clean, maintainDeviceName, maintainDeviceCode },
    maintainerQuanlity: entry.maintainerQuanlity ?? '',
    maintainDeviceNum: isNumber(maintainDeviceNum) ? parseInt(maintainDeviceNum!, 10) : null,
    // Two blanks: so the service reads it.
    maintainDate: maintainDate && `${maintainDate}  00:00:00`,
    fileUrls: fileUrls.join(','),
  };
}
