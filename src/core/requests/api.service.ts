import { Injectable, inject } from '@angular/core';
import { SIGNED_ELSEWHERE, refusalText } from '../dialogs/util.service';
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
 * How a request ended. `refused` is true if the service answered with an error code, which is then the `status`.
 * Otherwise, the reply was lost or unreadable. Most HTTP errors count as lost. `message` is for the user, and empty if
 * the sign-in had already ended.
 */
export type Reply<T> = { ok: true; data: T } | { ok: false; refused: boolean; status: number; message: string };

/** A page of rows, as module services return it. */
export interface PagedRows<T> {
  rows: T[];
  total: number;
}

/** A page of rows, as the business platform returns it. */
export interface PageResult<T> {
  records: T[];
  current: number;
  pages: number;
}

/** A list as services return it: all rows, a page in either form, or nothing. */
export type Rows<T> = T[] | Partial<PagedRows<T> & PageResult<T>> | null | undefined;

export interface SearchFilter {
  name: string;
  op?: '=' | 'in' | '*' | '>' | '>=' | '<=' | '<>';
  value: unknown;
}

/** A search in a list of a module service. Pages count from 0. */
export interface SearchQuery {
  page: number;
  size: number;
  sort?: string;
  filters?: SearchFilter[];
}

export const CONNECTION_LOST = '网络连接失败，请重试';

/** Sends the requests of the app's features. The returned promises never reject: failures are replies, too. */
@Injectable({ providedIn: 'any' })
export class ApiService {
  private readonly http = inject(HttpService);

  /** Returns a copy whose requests act in `relation` instead of the selected one. */
  actingAs(relation: Relation | null): ApiService {
    return Object.create(this, { http: { value: this.http.actingAs(relation) } });
  }

  platform<T>(url: string, args: unknown = {}, withToken = true): Promise<Reply<T>> {
    return settle<PlatformReply<T>, T>((target) => this.http.post<T>(url, args, target, withToken), fromPlatform);
  }

  /** Sends a request to the platform's paths below "/open", which need no token. */
  open<T>(url: string, args: unknown = {}): Promise<Reply<T>> {
    return settle<PlatformReply<T>, T>((target) => this.http.authz<T>(url, args, target), fromPlatform);
  }

  /** Sends a request to a module service, such as the one for dangers. `withToken` is false for public services. */
  module<T>(apiKey: ApiKey, url: string, args: unknown = {}, withToken = true): Promise<Reply<T>> {
    return settle<PlatformReply<T>, T>(
      (target) => this.http.domainPost<T>(url, args, apiKey, target, withToken),
      fromPlatform,
    );
  }

  /** Sends a GET request to the business platform, or to the service `apiKey`. */
  businessGet<T>(url: string, params: object = {}, apiKey: ApiKey | '' = ''): Promise<Reply<T>> {
    return settle<BusinessReply<T>, T>((target) => this.http.velmarApiGet(url, target, params, apiKey), fromBusiness);
  }

  /** Like `businessGet`, for services that return {"rows": […]}, but refuse with a `BusinessReply`. */
  businessRows<T>(url: string, apiKey: ApiKey | '' = ''): Promise<Reply<T[]>> {
    const page = settle<Partial<PagedRows<T>> & BusinessReply<T[]>, Rows<T>>(
      (target) => this.http.velmarApiGet(url, target, {}, apiKey),
      (reply) => {
        if (reply && 'rows' in reply) return { ok: true, data: reply };
        const refused = fromBusiness(reply);
        return refused.ok ? UNREADABLE : refused;
      },
    );
    return listOf(page);
  }

  /** Like `businessGet`, but an expired token doesn't sign the user out. */
  businessQuiet<T>(url: string, apiKey: ApiKey | '' = ''): Promise<Reply<T>> {
    return settle<BusinessReply<T>, T>(
      (target) => this.http.velmarApiWithoutNoti(url, target, {}, apiKey),
      fromBusiness,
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
      fromBusiness,
    );
  }

  businessDelete<T>(url: string, apiKey: ApiKey | '' = ''): Promise<Reply<T>> {
    return settle<BusinessReply<T>, T>((target) => this.http.velmarApiDel(url, target, {}, apiKey), fromBusiness);
  }

  /** Sends a GET request to a school's broadcast server, whose address differs for each school. */
  broadcastGet<T>(address: string): Promise<Reply<T>> {
    return settle<BroadcastReply<T>, T>((target) => this.http.broadcastGet(address, '', target), fromBroadcast, false);
  }

  broadcastPost<T>(address: string, args: unknown = {}): Promise<Reply<T>> {
    return settle<BroadcastReply<T>, T>(
      (target) => this.http.broadcastPost(address, args, '', target),
      fromBroadcast,
      false,
    );
  }

  /** Sends a sign-in request to the gateway of the business platform. */
  signIn<T>(url: string, args: unknown): Promise<Reply<T>> {
    return settle<BusinessReply<T>, T>((target) => this.http.velmarAuthz(url, args, target), fromBusiness, false);
  }
}

/** `HttpService` has already checked `code`. */
const fromBroadcast = <T>({ data }: BroadcastReply<T>): Reply<T> => success(data);

function success<T>(data: T | ''): Reply<T> {
  // Some services send an empty text instead of null.
  return { ok: true, data: data === '' ? (undefined as T) : data };
}

function fromPlatform<T>(reply: PlatformReply<T> | null): Reply<T> {
  // Some services send the status as text.
  return reply && `${reply.status}` === '0' ? success(reply.data) : refusal(reply?.status, reply?.message);
}

function isPlatformReply<T>(reply: BusinessReply<T> | PlatformReply<T>): reply is PlatformReply<T> {
  return 'status' in reply && !('code' in reply);
}

/** Some services of the business platform answer with a `PlatformReply`. */
function fromBusiness<T>(reply: BusinessReply<T> | PlatformReply<T> | null): Reply<T> {
  if (reply && isPlatformReply(reply)) return fromPlatform(reply);
  return reply?.code === 200 ? success(reply.result) : refusal(reply?.code, reply?.message);
}

function refusal(status?: number, message?: string): Reply<never> {
  return failure(status, message || refusalText(status));
}

/** Returns a refusal that comes from the app itself, not from a service. */
export function refusedBecause(message: string): Extract<Reply<never>, { ok: false }> {
  return { ok: false, refused: true, status: 0, message };
}

/** Returns the message of a failure, or `fallback` if a service refused without giving a reason. */
export function reasonOf(
  { refused, status, message }: Extract<Reply<unknown>, { ok: false }>,
  fallback: string,
): string {
  return refused && message === refusalText(status) ? fallback : message;
}

/** Status 0 counts as a lost reply. */
function failure(status = 0, message?: string): Reply<never> {
  const refused = status !== 0 && message !== NO_CONNECTION && message !== NO_SERVER;
  const lost = status === 401 ? SIGNED_ELSEWHERE : CONNECTION_LOST;
  return { ok: false, refused, status, message: refused ? (message ?? CONNECTION_LOST) : lost };
}

/**
 * Whether the session has ended, for example because the user has signed in on another phone. The request had no effect.
 * The user isn't signed out yet and can still copy the input.
 */
export function isSessionOver(reply: Reply<unknown>): boolean {
  return !reply.ok && !reply.refused && reply.status === 401;
}

export const UNREADABLE = failure();

/** Returns `UNREADABLE` after an unexpected error, because the request may already have been sent. */
export async function catchErrors<T>(send: () => Promise<T>): Promise<T | Reply<never>> {
  try {
    return await send();
  } catch (error) {
    console.error(error);
    return UNREADABLE;
  }
}

/** Returns `UNREADABLE` if `load` throws, or if the data is only a text or a number. */
export async function catchUnreadable<T>(load: () => Promise<Reply<T>>): Promise<Reply<T>> {
  try {
    const reply = await load();
    return reply.ok && typeof (reply.data ?? {}) !== 'object' ? UNREADABLE : reply;
  } catch (error) {
    console.debug(error);
    return UNREADABLE;
  }
}

/**
 * Returns the rows and counts of a list, whichever form of `Rows` the service sends. An empty reply means that there
 * are no rows. Other data is `UNREADABLE` if it has neither rows nor counts.
 */
export async function pageOf<T>(
  request: Promise<Reply<Rows<T>>>,
): Promise<Reply<{ rows: T[]; total?: number } & Partial<PageResult<T>>>> {
  const reply = await request;
  if (!reply.ok) return reply;
  const page = Array.isArray(reply.data) ? { rows: reply.data } : (reply.data ?? { total: 0 });
  const rows = (page.rows ?? page.records) || [];
  const isPage = Array.isArray(rows) && (page.rows ?? page.records ?? page.total ?? page.pages) !== undefined;
  if (!isPage) return UNREADABLE;
  const [total, current, pages] = [page.total, page.current, page.pages].map(numberOf);
  return { ok: true, data: { ...page, rows, total, current, pages } };
}

/** Like `pageOf`, but returns only the rows. */
export async function listOf<T>(request: Promise<Reply<Rows<T>>>): Promise<Reply<T[]>> {
  const reply = await pageOf(request);
  return reply.ok ? { ok: true, data: reply.data.rows } : reply;
}

/** Replaces the message of a refusal, for services whose messages aren't meant for users. */
export async function withRefusalText<T>(request: Promise<Reply<T>>, message?: string): Promise<Reply<T>> {
  const reply = await request;
  return reply.ok || !reply.refused ? reply : { ...reply, message: message ?? refusalText(reply.status) };
}

/** `needsSession` is false for services that don't know the user's session: their HTTP 401 doesn't mean its end. */
function settle<R, T>(
  send: (target: HttpCallback<R>) => void,
  read: (reply: R) => Reply<T>,
  needsSession = true,
): Promise<Reply<T>> {
  return new Promise((resolve) =>
    send({
      success: (reply) => resolve(read(reply)),
      failed: (status, message) => resolve(failure(status === 401 && !needsSession ? 0 : status, message)),
      finally: () => resolve(failure()),
    }),
  );
}
