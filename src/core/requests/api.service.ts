import { Injectable, inject } from '@angular/core';
import { refusalText } from '../dialogs/util.service';
import type { Relation } from '../profile.service';
import type { ApiKey } from '../setting.service';
import { numberOf } from '../texts/numbers';
import {
  HttpService,
  NO_CONNECTION,
  NO_SERVER,
  type BroadcastReply,
  type BusinessReply,
  type HttpCallback,
  type PlatformReply,
} from './http.service';

/**
 * How a request ended. A failure has a message that can be shown, unless it is about a sign-in that has ended;
 * `refused` tells a server's no (with its code) from a lost connection.
 */
export type Reply<T> = { ok: true; data: T } | { ok: false; refused: boolean; status: number; message: string };

/** Paged `data` of the module services. */
export interface PagedRows<T> {
  rows: T[];
  total: number;
}

/** Paged `result` of the business platform. */
export interface PageResult<T> {
  records: T[];
  current: number;
  pages: number;
}

/** What a service answers who asks for rows: all of them, a page in either form, or nothing. */
export type Rows<T> = T[] | Partial<PagedRows<T> & PageResult<T>> | null | undefined;

export interface SearchFilter {
  name: string;
  op?: '=' | 'in' | '*' | '>' | '>=' | '<=' | '<>';
  value: unknown;
}

/** List search of the module services; pages count from 0. */
export interface SearchQuery {
  page: number;
  size: number;
  sort?: string;
  filters?: SearchFilter[];
}

export const LOST = '网络连接失败，请重试';

/** One request as a promise that always settles: what a feature's service is made of. */
@Injectable({ providedIn: 'any' })
export class ApiService {
  private readonly http = inject(HttpService);

  /** The same requests, sent in another role of the user. */
  actingAs(relation: Relation | null): ApiService {
    return Object.create(this, { http: { value: this.http.actingAs(relation) } });
  }

  /** The platform gateway, signed in. */
  platform<T>(url: string, args: unknown = {}, withToken = true): Promise<Reply<T>> {
    return settle<PlatformReply<T>, T>((target) => this.http.post<T>(url, args, target, withToken), openPlatform);
  }

  /** The platform gateway without a sign-in. */
  open<T>(url: string, args: unknown = {}): Promise<Reply<T>> {
    return settle<PlatformReply<T>, T>((target) => this.http.authz<T>(url, args, target), openPlatform);
  }

  /** A module service: dangers, repairs, patrols, disputes … An open one gets no tokens. */
  module<T>(apiKey: ApiKey, url: string, args: unknown = {}, withToken = true): Promise<Reply<T>> {
    return settle<PlatformReply<T>, T>(
      (target) => this.http.domainPost<T>(url, args, apiKey, target, withToken),
      openPlatform,
    );
  }

  /** The business platform, or another service behind the business gateway. */
  businessGet<T>(url: string, params: object = {}, apiKey: ApiKey | '' = ''): Promise<Reply<T>> {
    return settle<BusinessReply<T>, T>((target) => this.http.velmarApiGet(url, target, params, apiKey), openBusiness);
  }

  /** For a list that comes alone, as {"rows": […]}: only a refusal has an envelope. */
  businessRows<T>(url: string, apiKey: ApiKey | '' = ''): Promise<Reply<T[]>> {
    return settle<{ rows?: T[] } & BusinessReply<T[]>, T[]>(
      (target) => this.http.velmarApiGet(url, target, {}, apiKey),
      (reply) => {
        if (Array.isArray(reply?.rows)) return { ok: true, data: reply.rows };
        const refused = openBusiness(reply);
        return refused.ok ? UNREADABLE : refused;
      },
    );
  }

  /** Reads without a word to the user, and without ending a sign-in that has lapsed there. */
  businessQuiet<T>(url: string, apiKey: ApiKey | '' = ''): Promise<Reply<T>> {
    return settle<BusinessReply<T>, T>(
      (target) => this.http.velmarApiWithoutNoti(url, target, {}, apiKey),
      openBusiness,
    );
  }

  businessPost<T>(
    url: string,
    args: unknown = {},
    apiKey: ApiKey | '' = '',
    type: 'post' | 'put' = 'post',
  ): Promise<Reply<T>> {
    return settle<BusinessReply<T>, T>(
      (target) => this.http.velmarApiPost(url, args, target, type, apiKey),
      openBusiness,
    );
  }

  businessDelete<T>(url: string, apiKey: ApiKey | '' = ''): Promise<Reply<T>> {
    return settle<BusinessReply<T>, T>((target) => this.http.velmarApiDel(url, target, {}, apiKey), openBusiness);
  }

  /** A school's broadcast server, which each school has at an address of its own. */
  broadcastGet<T>(address: string): Promise<Reply<T>> {
    return settle<BroadcastReply<T>, T>((target) => this.http.broadcastGet(address, '', target), openBroadcast);
  }

  broadcastPost<T>(address: string, args: unknown = {}): Promise<Reply<T>> {
    return settle<BroadcastReply<T>, T>((target) => this.http.broadcastPost(address, args, '', target), openBroadcast);
  }

  /** The business gateway's sign-in request. */
  signIn<T>(url: string, args: unknown): Promise<Reply<T>> {
    return settle<BusinessReply<T>, T>((target) => this.http.velmarAuthz(url, args, target), openBusiness);
  }
}

/** A refusal has been told apart already. */
const openBroadcast = <T>({ data }: BroadcastReply<T>): Reply<T> => ({ ok: true, data });

function openPlatform<T>(reply: PlatformReply<T> | null): Reply<T> {
  // Some services send it as text.
  return reply && `${reply.status}` === '0' ? { ok: true, data: reply.data } : refusal(reply?.status, reply?.message);
}

function isPlatforms<T>(reply: BusinessReply<T> | PlatformReply<T>): reply is PlatformReply<T> {
  return 'status' in reply && !('code' in reply);
}

/** Some of the services behind the business gateway answer like the platform. */
function openBusiness<T>(reply: BusinessReply<T> | PlatformReply<T> | null): Reply<T> {
  if (reply && isPlatforms(reply)) return openPlatform(reply);
  return reply?.code === 200 ? { ok: true, data: reply.result } : refusal(reply?.code, reply?.message);
}

function refusal(status?: number, message?: string): Reply<never> {
  return failure(status, message || refusalText(status));
}

/** What a failure says; these words in place of a refusal's own, where the server gave none. */
export function reasonOf({ refused, status, message }: Extract<Reply<unknown>, { ok: false }>, silent: string): string {
  return refused && message === refusalText(status) ? silent : message;
}

/** An answer without a code fits no envelope: that is a failure like a lost connection. */
function failure(status = 0, message?: string): Reply<never> {
  const refused = status !== 0 && message !== NO_CONNECTION && message !== NO_SERVER;
  return { ok: false, refused, status, message: refused ? (message ?? LOST) : LOST };
}

export const UNREADABLE = failure();

/** A load of records that always ends: an answer that nobody can make sense of is a failure too. */
export async function readable<T>(load: () => Promise<Reply<T>>): Promise<Reply<T>> {
  try {
    const reply = await load();
    return reply.ok && typeof (reply.data ?? {}) !== 'object' ? UNREADABLE : reply;
  } catch (error) {
    console.debug(error);
    return UNREADABLE;
  }
}

/** Some services answer nothing where there are no rows; an answer that doesn't speak of any is a failure. */
export async function pageOf<T>(
  request: Promise<Reply<Rows<T>>>,
): Promise<Reply<{ rows: T[]; total?: number } & Partial<PageResult<T>>>> {
  const reply = await request;
  if (!reply.ok) return reply;
  const page = Array.isArray(reply.data) ? { rows: reply.data } : (reply.data ?? { total: 0 });
  const rows = page.rows ?? page.records ?? [];
  const isPage = Array.isArray(rows) && (page.rows ?? page.records ?? page.total ?? page.pages) !== undefined;
  if (!isPage) return UNREADABLE;
  const [total, current, pages] = [page.total, page.current, page.pages].map(numberOf);
  return { ok: true, data: { ...page, rows, total, current, pages } };
}

/** The same for who wants no more than the rows. */
export async function listOf<T>(request: Promise<Reply<Rows<T>>>): Promise<Reply<T[]>> {
  const reply = await pageOf(request);
  return reply.ok ? { ok: true, data: reply.data.rows } : reply;
}

/** For services whose refusals are no words for users: the app has its own, here or for every refusal. */
export async function plain<T>(request: Promise<Reply<T>>, words?: string): Promise<Reply<T>> {
  const reply = await request;
  return reply.ok || !reply.refused ? reply : { ...reply, message: words ?? refusalText(reply.status) };
}

function settle<R, T>(send: (target: HttpCallback<R>) => void, open: (reply: R) => Reply<T>): Promise<Reply<T>> {
  return new Promise((resolve) =>
    send({
      success: (reply) => resolve(open(reply)),
      failed: (status, message) => resolve(failure(status, message)),
      finally: () => resolve(failure()),
    }),
  );
}
