import type { IncomingHttpHeaders } from 'node:http';
import { decipher, keys } from './cipher.ts';
import type { Account, Member, School, World } from './school.ts';

/** What the app sends or a sample record holds: each route knows its own fields. */
// eslint-disable-next-line @typescript-eslint/no-explicit-any
export type Json = any;

/** A request to an open service, which knows nobody. */
export interface OpenCall {
  method: string;
  /** The part after the service's base. */
  path: string;
  /** The path's own parts: ":id" arrives as `params.id`. */
  params: Record<string, string>;
  query: Record<string, string>;
  search: URLSearchParams;
  headers: IncomingHttpHeaders;
  /** The record sent, deciphered where it was enciphered. */
  body: Json;
  raw: Buffer;
}

/** A request of a signed-in user; `member` and `school` are those that the user acts as and in. */
export interface Call extends OpenCall {
  account: Account;
  member: Member;
  school: School;
}

/** The server understands the request and says no, in its own envelope. */
export class Refusal extends Error {
  status: number;
  constructor(status: number, message: string) {
    super(message);
    this.status = status;
  }
}
export const refuse = (status: number, message: string) => new Refusal(status, message);

/** An answer outside the service's envelope: a file, another format, an HTTP error. */
export class Reply {
  body: string | Uint8Array;
  headers: Record<string, string>;
  status: number;
  constructor(body: string | Uint8Array, headers: Record<string, string> = {}, status = 200) {
    this.body = body;
    this.headers = headers;
    this.status = status;
  }
}
export const json = (data: unknown, status = 200) =>
  new Reply(JSON.stringify(data), { 'Content-Type': 'application/json' }, status);
/** A file to save; its name may be Chinese. */
export const download = (body: string | Uint8Array, type: string, name: string) =>
  new Reply(body, {
    'Content-Type': type,
    'Content-Disposition': `attachment; filename*=UTF-8''${encodeURIComponent(name)}`,
  });

const ENVELOPES = {
  status: (status: number, message: string, data: unknown) => ({ status, message, data }),
  code: (status: number, message: string, result: unknown) => ({ code: status || 200, message, result }),
  broadcast: (status: number, message: string, data: unknown) => ({ code: status, message, data }),
};

/**
 * Where each server lies, how it wraps its answers, and whom it lets in: "open" anybody, "token" a platform token
 * (a bad one answers 1004), "business" the business token as well (a bad one answers HTTP 401). Two services may
 * share a base when only some of its routes are open.
 *
 * Behind each stands the call of `ApiService` that reaches it; `business…` is `businessGet`, `businessPost` or another
 * of their kind.
 */
const SERVICES = {
  open: ['/gateway/platform-app/public/open', 'status', 'open'], // open(…)
  platform: ['/gateway/platform-app/public', 'status', 'token'], // platform(…)
  platformOpen: ['/gateway/platform-app/public', 'status', 'open'], // platform(…, false)
  danger: ['/business/trouble-app/public', 'status', 'token'], // module('danger_url', …)
  patrol: ['/business/patrol-app/public', 'status', 'token'], // module('patrol_url', …)
  equipmentOpen: ['/business/equipment-app/public/open', 'status', 'open'], // module('equipment_public', …, false)
  equipment: ['/business/equipment-app/public', 'status', 'token'], // module('equipment_url', …)
  dispute: ['/business/dispute-app/public', 'status', 'token'], // module('dispute_url', …)
  water: ['/business/security-ledger-app/public', 'status', 'business'], // business…(…, 'water_url')
  emergency: ['/business/emergency-api', 'status', 'business'], // business…(…, 'emergency_url')
  signin: ['/sigin', 'status', 'business'], // business…(…, 'sigin_url')
  inspection: ['/pinspection/pinspection-api', 'status', 'business'], // business…(…, 'pinspection_url')
  campus: ['/business/campus-api', 'code', 'business'], // business…(…), without a key
  attendance: ['/business/attendance-api', 'code', 'business'], // business…(…, 'attendance_url')
  visitor: ['/business/visitor-api', 'code', 'business'], // business…(…, 'visitor_url')
  upload: ['/business/tps-api', 'code', 'business'], // business…(…, 'tps_url')
  uploadOpen: ['/business/tps-api', 'code', 'open'], // none: `UploadService` sends files by itself
  profile: ['/business/profile-api', 'code', 'open'], // signIn(…)
  broadcast: ['/broadcast-server', 'broadcast', 'open'], // broadcastGet(…), broadcastPost(…)
  storage: ['/storage', 'code', 'open'], // none: files have addresses of their own
} as const satisfies Record<string, readonly [string, keyof typeof ENVELOPES, 'open' | 'token' | 'business']>;

type ServiceName = keyof typeof SERVICES;
type CallOf<N extends ServiceName> = (typeof SERVICES)[N][2] extends 'open' ? OpenCall : Call;
type BodyKey = 'authKey' | 'passKey';

type Names<Path> = Path extends `${infer Part}/${infer Rest}`
  ? Names<Part> | Names<Rest>
  : Path extends `:${infer Name}.${string}`
    ? Name
    : Path extends `:${infer Name}`
      ? Name
      : never;

/** Adds a route; ":name" in its path takes one part, "*" the rest. A key says that the body arrives enciphered. */
type Add<C> = <Path extends string>(
  path: Path,
  answer: (call: C & { params: Record<Names<Path>, string> }) => unknown,
  bodyKey?: BodyKey,
) => void;
export interface Service<C> {
  get: Add<C>;
  post: Add<C>;
  put: Add<C>;
  del: Add<C>;
}
export type Services = { [N in ServiceName]: Service<CallOf<N>> };

/** A feature's part of the servers. Its local variables are its state: a reset calls it again. */
export type Feature = (services: Services, world: World) => void;

interface Route {
  service: ServiceName;
  method: string;
  pattern: RegExp;
  answer: (call: Call) => unknown;
  bodyKey?: BodyKey;
}

/** The server that an address belongs to, and the rest; the longest base wins, as one may lie within another. */
export function locate(pathname: string): { base: string; path: string } | undefined {
  const bases = Object.values(SERVICES).map(([base]) => base);
  const base = bases.filter((each) => pathname.startsWith(`${each}/`)).sort((a, b) => b.length - a.length)[0];
  return base && { base, path: decode(pathname.slice(base.length)) };
}

/** A path as people write it; one that is no valid encoding stays as it is. */
export function decode(path: string): string {
  try {
    return decodeURIComponent(path);
  } catch {
    return path;
  }
}

export class Router {
  private readonly routes: Route[] = [];
  private readonly world: World;

  constructor(world: World, features: readonly Feature[]) {
    this.world = world;
    const services = Object.fromEntries(
      (Object.keys(SERVICES) as ServiceName[]).map((service) => {
        const add =
          (method: string): Add<Call> =>
          (path, answer, bodyKey) =>
            void this.routes.push({ service, method, pattern: pattern(path), answer, bodyKey });
        return [service, { get: add('GET'), post: add('POST'), put: add('PUT'), del: add('DELETE') }];
      }),
    ) as unknown as Services;
    for (const feature of features) feature(services, world);
  }

  /** Answers a request as its server would; undefined when no feature has a route for it. */
  async answer(base: string, call: OpenCall): Promise<Reply | undefined> {
    const route = this.routes.find(
      ({ service, method, pattern }) =>
        SERVICES[service][0] === base && method === call.method && pattern.test(call.path),
    );
    if (!route) return undefined;
    const [, envelopeName, access] = SERVICES[route.service];
    const envelope = ENVELOPES[envelopeName];
    try {
      call.params = { ...route.pattern.exec(call.path)?.groups };
      if (route.bodyKey) call.body = open(call.body, keys[route.bodyKey]);
      const data = await route.answer(access === 'open' ? (call as Call) : this.identify(call, access));
      return data instanceof Reply ? data : json(envelope(0, '操作成功', data ?? null));
    } catch (error) {
      if (error instanceof Reply) return error;
      if (error instanceof Refusal) return json(envelope(error.status, error.message, null));
      throw error;
    }
  }

  /** Finds out who calls, and as which member of which school. */
  private identify(call: OpenCall, access: 'token' | 'business'): Call {
    const { headers, search } = call;
    const session = this.world.sessions.get(search.get('access_token') ?? '');
    if (access === 'business' && (!session || headers['token'] !== session.busToken)) {
      throw json({ error: 'unauthorized', error_description: '登录已失效' }, 401);
    }
    if (!session) throw refuse(1004, '');
    const { account } = session;
    // a request about somebody else carries that person's `userId` beside the caller's own
    const userIds = search.getAll('userId').filter(Boolean);
    const member = account.members.find(({ id }) => userIds.includes(id));
    if (userIds.length && (!member || !search.getAll('domain').includes(member.domain))) {
      throw refuse(1104, '当前身份不属于该用户');
    }
    const userId = userIds.find((id) => id !== member?.id) ?? member?.id ?? '';
    const { world } = this;
    return {
      ...call,
      query: { ...call.query, userId },
      account,
      // a user without a relation sends none: whoever needs one refuses at its first use
      get member() {
        if (!member) throw refuse(1104, '请先选择学校');
        return member;
      },
      get school() {
        return world.school(this.member.domain);
      },
    };
  }
}

function open(body: Json, key: string): Json {
  try {
    return decipher(body.body, key);
  } catch {
    throw refuse(400, '请求内容无法解密');
  }
}

function pattern(path: string): RegExp {
  const source = path
    .replace(/[.+?^${}()|[\]\\]/g, '\\$&')
    .replace('*', '(?<rest>.*)')
    .replace(/:(\w+)/g, '(?<$1>[^/]+)');
  return new RegExp(`^${source}$`);
}
