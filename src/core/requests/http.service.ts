import { Injectable, inject, signal } from '@angular/core';
import { SIGNED_ELSEWHERE, UtilService, refusalText } from '../dialogs/util.service';
import { NavService } from '../navigation/nav.service';
import { ProfileService, type Relation } from '../profile.service';
import { SettingService, type ApiKey } from '../setting.service';
import { toJson, withoutNulls } from '../texts/nulls';
import { numberOf } from '../texts/numbers';
import { withQuery } from '../texts/texts';

export const NO_RIGHT = '您没有对应操作权限';
export const NO_CONNECTION = '网络连接失败，请稍后再试';
export const NO_SERVER = '无法连接服务器';

/** Reply of the platform and the module services. `status` 0 means success. */
export interface PlatformReply<T = unknown> {
  status: number;
  message?: string;
  data: T;
}

/** Reply of the business platform. Callers of `HttpService` must check `code`: 200 means success. */
export interface BusinessReply<T = unknown> {
  code: number;
  message?: string;
  result: T;
}

/** Reply of a school's broadcast server. `code` 0 means success. */
export interface BroadcastReply<T = unknown> {
  code: number;
  message?: string;
  data: T;
}

/** `finally` always runs last, even if neither `success` nor `failed` runs. */
export interface HttpCallback<R = unknown> {
  success(reply: R): void;
  failed?(status?: number, message?: string): void;
  finally?(): void;
}

/** The fields by which any kind of reply shows a refusal. */
interface AnyReply {
  status?: number;
  code?: number;
  message?: string;
}

interface Call {
  method: 'GET' | 'POST' | 'PUT' | 'DELETE';
  url: string;
  headers?: Record<string, string>;
  args?: unknown;
  /** The field that shows a refusal. If undefined, callers check the reply themselves. */
  codeField?: 'status' | 'code';
  /** Shows refusals in a toast if the caller has no `failed`. */
  toastRefusal?: true;
  /** The reply that means an invalid token, and signs the user out. */
  signsOut?: 'status 1004' | 'HTTP 401';
}

/** Thrown if a request gets no usable reply: no connection, an HTTP error, or a reply that isn't JSON. */
class TransportError extends Error {
  constructor(
    readonly status: number,
    readonly body?: { error?: string; error_description?: string },
  ) {
    // The browser's own message may contain the address with its tokens.
    super(NO_CONNECTION);
  }
}

const JSON_HEADERS = { 'Content-Type': 'application/json' };
const TIMEOUT_MS = 60_000;

/** Sends requests to services. Features use `ApiService`, which returns promises instead of taking callbacks. */
@Injectable({ providedIn: 'any' })
export class HttpService {
  private readonly setting = inject(SettingService);
  private readonly profile = inject(ProfileService);
  private readonly util = inject(UtilService);
  private readonly nav = inject(NavService);

  /** Returns a copy whose requests act in `relation` instead of the selected one. */
  actingAs(relation: Relation | null): HttpService {
    return Object.create(this, { profile: { value: this.profile.actingIn(signal(relation)) } });
  }

  /** Sends a request to the platform. */
  post<T>(url: string, args: unknown = {}, target: HttpCallback<PlatformReply<T>>, withToken = true): void {
    void this.run(
      {
        method: 'POST',
        url: this.setting.Server.url + (withToken ? this.appendToken(url) : url),
        headers: JSON_HEADERS,
        args,
        codeField: 'status',
        toastRefusal: true,
        signsOut: 'status 1004',
      },
      target,
    );
  }

  /**
   * Sends a request to the platform without a token. Every JSON object counts as a success: callers check its `status`.
   */
  authz<T>(url: string, args: unknown = {}, target: HttpCallback<PlatformReply<T>>): void {
    const call: Call = { method: 'POST', url: this.setting.Authz.url + url, headers: JSON_HEADERS, args };
    void this.fetchJson(call)
      .then(
        (reply) => {
          if (typeof reply !== 'object' || !reply) return;
          try {
            target.success(reply as PlatformReply<T>);
          } catch (error) {
            console.debug(error);
          }
        },
        (error: TransportError) => {
          const message = authzMessage(error);
          if (target.failed) target.failed(-1, message);
          else this.handleError({ status: -1, message });
        },
      )
      .finally(() => target.finally?.());
  }

  /** Sends a request to a module service, which answers with a `PlatformReply`. */
  domainPost<T>(
    url: string,
    args: unknown = {},
    apiKey: ApiKey | '',
    target: HttpCallback<PlatformReply<T>>,
    withToken = true,
  ): void {
    void this.run(
      {
        method: 'POST',
        url: this.moduleUrl(url, apiKey, withToken),
        headers: JSON_HEADERS,
        args,
        codeField: 'status',
        signsOut: 'status 1004',
      },
      target,
    );
  }

  broadcastPost<T>(
    url: string,
    args: unknown = {},
    apiKey: ApiKey | '',
    target: HttpCallback<BroadcastReply<T>>,
    withToken = true,
  ): void {
    void this.run(
      {
        method: 'POST',
        url: this.moduleUrl(url, apiKey, withToken),
        headers: JSON_HEADERS,
        args,
        codeField: 'code',
      },
      target,
    );
  }

  broadcastGet<T>(url: string, apiKey: ApiKey | '', target: HttpCallback<BroadcastReply<T>>, withToken = true): void {
    void this.run(
      {
        method: 'GET',
        url: this.moduleUrl(url, apiKey, withToken),
        codeField: 'code',
        toastRefusal: true,
      },
      target,
    );
  }

  velmarApiGet<R = BusinessReply>(
    url: string,
    target: HttpCallback<R>,
    params: object = {},
    apiKey: ApiKey | '' = '',
    withToken = true,
  ): void {
    void this.run({ ...this.businessGetCall(url, params, apiKey, withToken), signsOut: 'HTTP 401' }, target);
  }

  velmarApiPost<R = BusinessReply>(
    url: string,
    args: unknown = {},
    target: HttpCallback<R>,
    type = 'post',
    apiKey: ApiKey | '' = '',
    withToken = true,
  ): void {
    const method = type.toUpperCase();
    if (method !== 'POST' && method !== 'PUT') return;
    void this.run({ method, args, ...this.businessCall(url, apiKey, withToken) }, target);
  }

  velmarApiDel<R = BusinessReply>(
    url: string,
    target: HttpCallback<R>,
    _params: object = {},
    apiKey: ApiKey | '' = '',
    withToken = true,
  ): void {
    void this.run({ method: 'DELETE', ...this.businessCall(url, apiKey, withToken) }, target);
  }

  /** Sends a sign-in request to the gateway of the business platform. */
  velmarAuthz<R = BusinessReply>(url: string, args: unknown = {}, target: HttpCallback<R>): void {
    void this.run({ method: 'POST', url: this.setting.Authz.velmar_url + url, headers: JSON_HEADERS, args }, target);
  }

  /** Like `velmarApiGet`, but never shows a toast or signs the user out. */
  velmarApiWithoutNoti<R = BusinessReply>(
    url: string,
    target: HttpCallback<R>,
    params: object = {},
    apiKey: ApiKey | '' = '',
    withToken = true,
  ): void {
    const failed = target.failed ?? (() => undefined);
    void this.run(this.businessGetCall(url, params, apiKey, withToken), { ...target, failed });
  }

  appendToken(url: string): string {
    return withQuery(url, `access_token=${this.profile.token() ?? ''}`);
  }

  appendDomainToken(url: string, relation = this.profile.currentRet()): string {
    const { domain = '', domainUserId = '' } = relation ?? {};
    return withQuery(this.appendToken(url), `domain=${domain}&userId=${domainUserId}`);
  }

  /** Adds all tokens to the address of a web app, which uses them to sign in to the business platform. */
  appendVelmarToken(url: string): string {
    return withQuery(this.appendDomainToken(url), `bus_token=${this.profile.busToken() ?? ''}`);
  }

  handleError({ status, message }: { status?: number; message?: string }): void {
    const text = status === 1004 ? SIGNED_ELSEWHERE : message;
    this.util.presentToast(text || (status ? refusalText(status) : NO_CONNECTION));
  }

  setLogout(): void {
    void this.nav.setRoot('LoginVcodePage');
    this.profile.clear();
  }

  getServeApi(name: string): string | undefined {
    return (this.setting.Api as Record<string, string>)[name];
  }

  getUploadUrl(): string {
    return this.setting.Upload.url;
  }

  getVelmarUrl(): string {
    return this.setting.Server.velmar_url;
  }

  /** If `apiKey` is empty, `url` already contains the server. */
  private moduleUrl(url: string, apiKey: ApiKey | '', withToken: boolean): string {
    return (apiKey && this.setting.Api[apiKey]) + (withToken ? this.appendDomainToken(url) : url);
  }

  private businessCall(url: string, apiKey: ApiKey | '', withToken: boolean): Pick<Call, 'url' | 'headers'> {
    const base = apiKey ? this.setting.Api[apiKey] : this.setting.Server.velmar_url;
    return {
      url: base + (withToken ? this.appendDomainToken(url) : url),
      headers: withToken ? { ...JSON_HEADERS, token: this.profile.busToken() ?? '' } : undefined,
    };
  }

  private businessGetCall(url: string, params: object, apiKey: ApiKey | '', withToken: boolean): Call {
    const call = this.businessCall(url, apiKey, withToken);
    const query = new URLSearchParams(Object.entries(params).map(([name, value]) => [name, String(value)])).toString();
    return {
      method: 'GET',
      url: query ? withQuery(call.url, query) : call.url,
      headers: withToken ? { token: this.profile.busToken() ?? '' } : undefined,
    };
  }

  private async run<R>(call: Call, target: HttpCallback<R>): Promise<void> {
    const token = this.profile.token();
    try {
      const reply = (await this.fetchJson(call)) as (R & AnyReply) | null;
      // Some services send the code as text.
      const code = call.codeField && numberOf(reply?.[call.codeField]);
      if (!call.codeField || code === 0) target.success(reply as R);
      else if (reply && code != null) this.handleRefusal(call, code, reply, target, token);
    } catch (error) {
      if (!(error instanceof TransportError)) throw error;
      if (error.status === 401 && call.signsOut === 'HTTP 401' && !this.isFormAtRisk(token)) {
        target.failed?.(401, this.endSignIn(token) ? SIGNED_ELSEWHERE : '');
      } else if (target.failed) target.failed(error.status, error.message);
      else this.handleError({ message: error.message });
    } finally {
      target.finally?.();
    }
  }

  private handleRefusal<R>(
    call: Call,
    code: number,
    reply: AnyReply,
    target: HttpCallback<R>,
    token: string | null,
  ): void {
    let { message } = reply;
    if (call.codeField === 'status' && code === 1104) message = NO_RIGHT;
    if (call.signsOut === 'status 1004' && code === 1004) {
      if (this.isFormAtRisk(token)) throw new TransportError(401);
      if (!this.endSignIn(token)) return target.failed?.(code, '');
      // Without a token, nobody was signed in.
      if (token) message ||= SIGNED_ELSEWHERE;
    }
    message ||= refusalText(code);
    if (call.toastRefusal && !target.failed) this.handleError({ ...reply, message });
    target.failed?.(code, message);
  }

  /**
   * Whether signing out because of a rejected `token` would close a page with input. The request then fails with
   * HTTP 401, whatever the service answered, and the user can still copy the input. The first request after the page is
   * closed signs out.
   */
  private isFormAtRisk(token: string | null): boolean {
    return !!token && token === this.profile.token() && this.nav.holdsInput();
  }

  /** Signs the user out because a service has rejected `token`. Returns false if `token` is no longer in use. */
  private endSignIn(token: string | null): boolean {
    if (token !== this.profile.token()) return false;
    if (token) {
      this.setLogout();
      // Signing out closes the page that sent the request, so the page can't show the reason.
      this.handleError({ message: SIGNED_ELSEWHERE });
    }
    return true;
  }

  private async fetchJson({ method, url, headers, args }: Call): Promise<unknown> {
    let status = 0;
    try {
      const response = await fetch(url, {
        method,
        headers,
        body: args === undefined ? undefined : toJson(args),
        signal: AbortSignal.timeout(TIMEOUT_MS),
      });
      status = response.status;
      const text = await response.text();
      if (!response.ok) throw new TransportError(status, readJson(text));
      return text ? withoutNulls(JSON.parse(text)) : null;
    } catch (error) {
      throw error instanceof TransportError ? error : new TransportError(status);
    }
  }
}

function readJson(text: string): TransportError['body'] {
  try {
    return JSON.parse(text) ?? undefined;
  } catch {
    return undefined;
  }
}

function authzMessage({ status, body, message }: TransportError): string {
  if (!status) return NO_SERVER;
  if (body?.error === 'invalid_grant') return '密码不正确，请重新输入';
  return body?.error_description ?? message;
}
