import { Injectable, inject } from '@angular/core';
import {
  ApiService,
  refusedBecause,
  type PagedRows,
  type Reply,
  type SearchFilter,
} from '../../core/requests/api.service';
import { HttpService } from '../../core/requests/http.service';
import { RECORD_CHANGED, findChanged, type Once } from '../../core/requests/once';
import { AreasService } from '../../core/school/areas.service';
import type { AreaNode } from '../../core/school/school-area';
import { pathSegment, strUrlToList } from '../../core/texts/texts';
import type { CheckItem, CheckTable } from './check-table';

/** An inspection of one school by its education bureau. */
export interface CheckMainTask {
  id: string;
  domain: string;
  name: string;
  note?: string;
  startTime: number | string;
  endTime: number | string;
  taskState: string;
  joinState: string;
  publishDomainInfo?: { name?: string } | null;
  /** Only returned by `readTask`, not in lists. */
  ledgers?: CheckLedger[] | null;
}

/** One table of an inspection. */
export interface CheckLedger {
  id: string;
  domain: string;
  checkLedgerName: string;
  title?: string;
  reportState: string;
  attachmentState: string;
  /** Why the bureau has returned the table. */
  remark?: string;
  /** The addresses of the stamped documents, joined by ",". */
  attachmentUrl?: string | null;
}

export type TaskCounts = Partial<Record<'WAIT' | 'JOIN' | 'RETURN', number>>;

const TASK = '/v1/checkMainTask';
const TABLE = '/v1/checkTask';

/** The message if the stamped documents must wait for the table. */
export const TABLE_FIRST = '请先填写并提交检查内容';

@Injectable({ providedIn: 'any' })
export class BureauService {
  private readonly api = inject(ApiService);
  private readonly areas = inject(AreasService);
  private readonly http = inject(HttpService);

  /** Returns a page of the user's to-dos, from all schools. */
  todo(page: number): Promise<Reply<PagedRows<CheckMainTask>>> {
    return this.searchTasks('/search?forAll=true', page, [
      { name: 'joinState', op: 'in', value: ['WAIT', 'JOIN', 'RETURN'] },
    ]);
  }

  /** Returns a page of the selected school's inspections. `joinState` is an optional filter. */
  search(joinState: string | undefined, page: number): Promise<Reply<PagedRows<CheckMainTask>>> {
    return this.searchTasks('/search', page, joinState ? [{ name: 'joinState', op: '=', value: joinState }] : []);
  }

  counts(): Promise<Reply<TaskCounts | null>> {
    return this.post(`${TASK}/handleCount`);
  }

  /** Returns no data if the inspection doesn't exist. */
  readTask(id: string): Promise<Reply<CheckMainTask | null>> {
    return this.post(`${TASK}/${pathSegment(id)}/read`);
  }

  join(id: string): Once<unknown> {
    return {
      send: () => this.post(`${TASK}/${pathSegment(id)}/join`),
      find: () => findChanged(this.readTask(id), ({ joinState }) => joinState === 'JOIN'),
    };
  }

  reportTask(id: string): Once<unknown> {
    return {
      send: () => this.post(`${TASK}/${pathSegment(id)}/report`),
      find: () => findChanged(this.readTask(id), ({ joinState }) => joinState === 'REPORTED'),
    };
  }

  /** Returns no data if the table doesn't exist. */
  readTable(id: string): Promise<Reply<CheckLedger | null>> {
    return this.post(`${TABLE}/${pathSegment(id)}/read`);
  }

  /** Returns the items of a table, with the saved answers. */
  readItems(id: string): Promise<Reply<CheckItem[] | null>> {
    return this.post(`${TABLE}/${pathSegment(id)}/ledger/detail`);
  }

  async areaNames(): Promise<Reply<ReadonlyMap<string, string>>> {
    const tree = await this.areas.tree();
    const named = ({ id, data, children }: AreaNode): [string, string][] => [
      [`${id}`, data.name],
      ...children.flatMap(named),
    ];
    return tree.ok ? { ok: true, data: new Map(tree.data.flatMap(named)) } : tree;
  }

  /** Saves the answers, together with those of colleagues, without submitting the table. */
  async save(id: string, table: CheckTable): Promise<Reply<unknown>> {
    const merged = await this.merge(id, table);
    if (!merged.ok) return merged;
    return table.send((answers) => this.post(`${TABLE}/${pathSegment(id)}/ledger/stage`, answers));
  }

  /** Submits the answers, together with those of colleagues. */
  submit(id: string, table: CheckTable): Once<unknown> {
    return {
      send: async () => {
        const merged = await this.merge(id, table);
        if (!merged.ok) return merged;
        const problem = table.check();
        if (problem) return refusedBecause(problem);
        return table.send((answers) => this.post(`${TABLE}/${pathSegment(id)}/ledger/submit`, answers));
      },
      find: async () => {
        const merged = await this.merge(id, table);
        if (!merged.ok) return merged;
        const isSaved = !table.hasChanges();
        return findChanged(this.readTable(id), ({ reportState }) => reportState === 'REPORTED' && isSaved);
      },
    };
  }

  /**
   * Replaces the stamped documents of a table. `known` lists the versions that the user has seen or sent. If the stored
   * documents are another version, nothing is sent.
   */
  reportDocuments(id: string, urls: readonly string[], known: readonly (readonly string[])[]): Once<unknown> {
    return {
      send: async () => {
        const table = await this.readTable(id);
        if (!table.ok) return table;
        const { reportState, attachmentUrl } = table.data ?? {};
        // A returned table must be corrected first, because its documents can be reported only once.
        if (reportState === 'FALLBACK') return refusedBecause(TABLE_FIRST);
        const stored = strUrlToList(attachmentUrl).join();
        if (!known.some((version) => version.join() === stored)) return RECORD_CHANGED;
        return this.post(`${TABLE}/${pathSegment(id)}/attachment/report`, { urls });
      },
      find: () =>
        findChanged(this.readTable(id), ({ attachmentState, attachmentUrl }) => {
          return attachmentState === 'REPORTED' && strUrlToList(attachmentUrl).join() === urls.join();
        }),
    };
  }

  /** Returns the address of an Excel file with the table. */
  sheetUrl(id: string): string {
    const path = `${TABLE}/${pathSegment(id)}/ledger/download`;
    return `${this.http.getServeApi('patrol_url')}${this.http.appendDomainToken(path)}`;
  }

  /** Adds the answers that colleagues have saved (`CheckTable.merge`). */
  private async merge(id: string, table: CheckTable): Promise<Reply<unknown>> {
    const items = await this.readItems(id);
    if (items.ok) table.merge(items.data ?? []);
    return items;
  }

  private searchTasks(path: string, page: number, filters: SearchFilter[]): Promise<Reply<PagedRows<CheckMainTask>>> {
    return this.post(`${TASK}${path}`, { page, size: 10, sort: 'createTime DESC', filters });
  }

  private post<T>(url: string, body: object = {}): Promise<Reply<T>> {
    return this.api.module('patrol_url', url, body);
  }
}
