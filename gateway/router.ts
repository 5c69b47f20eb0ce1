import type { IncomingHttpHeaders } from 'node:http';
import { decrypt, keys } from './cipher.ts';
import type { Account, Member, School, World } from './school.ts';

/** Data without a static type, such as request bodies and sample records. */
// eslint-disable-next-line @typescript-eslint/no-explicit-any
export type Json = any;

/** A request without checked tokens, so its user is unknown. */
export interface OpenCall {
  method: string;
  /** The path without the base path of the service. */
  path: string;
  /** The values of the placeholders in the path: `params.id` for ":id". */
  params: Record<string, string>;
  query: Record<string, string>;
  /** All query parameters. `query` has only one value for each name. */
  searchParams: URLSearchParams;
  headers: IncomingHttpHeaders;
  /** The JSON body, decrypted if necessary. {} if the body isn't JSON. */
  body: Json;
  raw: Buffer;
}

/** A request of a signed-in user, who acts as `member` in `school`. */
export interface Call extends OpenCall {
  account: Account;
  member: Member;
  school: School;
}

/** An error with a status of the service, such as 1004. The HTTP status is 200. */
export class Refusal extends Error {
  status: number;
  constructor(status: number, message: string) {
    super(message);
    this.status = status;
  }
}
export const refuse = (status: number, message: string) => new Refusal(status, message);

/**
 * Refuses a request that lacks one of these fields. Empty fields are accepted. "groups.name" is a nested field; if
 * `groups` is a list, every entry needs the field.
 */
export function requireFields(sent: Json, ...names: string[]): void {
  const has = (value: Json, [first = '', ...rest]: string[]): boolean =>
    Array.isArray(value)
      ? value.every((one) => has(one, [first, ...rest]))
      : value?.[first] !== undefined && (!rest.length || has(value[first], rest));
  const missing = names.filter((name) => !has(sent, name.split('.')));
  if (missing.length) throw refuse(400, `请求缺少${missing.join('、')}`);
}

/** The names of the fields that a record has, which the app sends back when it changes the record. */
export const fieldsOf = (record: Json) => Object.keys(record).filter((name) => record[name] != null);

/** Refuses a request in which one of these fields is missing or has another value. */
export function checkFields(sent: Json, wanted: Readonly<Record<string, unknown>>) {
  for (const [name, value] of Object.entries(wanted)) {
    if (`${sent[name]}` !== `${value}`) throw refuse(400, `请求参数${name}不正确`);
  }
}

/** An HTTP reply. To send a file or an HTTP error without an envelope, a route returns or throws a `Reply`. */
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
/** Returns a file to be saved. `filename*` allows Chinese names. */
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
 * All services, each with its base path, the envelope of its replies, and the tokens that the router checks:
 * - "open": none
 * - "token": the platform token; status 1004 if it is invalid
 * - "business": the platform token and the business token; HTTP 401 if one of them is invalid
 *
 * Two services share a base path if only some of its paths need a token.
 *
 * The comment after each service names the method of `ApiService` that calls it. `business…` stands for `businessGet`,
 * `businessPost` and so on.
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
  campus: ['/business/campus-api', 'code', 'business'], // business…(…), without an `apiKey`
  attendance: ['/business/attendance-api', 'code', 'business'], // business…(…, 'attendance_url')
  visitor: ['/business/visitor-api', 'code', 'business'], // business…(…, 'visitor_url')
  upload: ['/business/tps-api', 'code', 'business'], // business…(…, 'tps_url')
  uploadOpen: ['/business/tps-api', 'code', 'open'], // none: `UploadService.send` calls it
  profile: ['/business/profile-api', 'code', 'open'], // signIn(…)
  broadcast: ['/broadcast-server', 'broadcast', 'open'], // broadcastGet(…), broadcastPost(…)
  storage: ['/storage', 'code', 'open'], // none: the app stores and opens files directly
} as const satisfies Record<string, readonly [string, keyof typeof ENVELOPES, 'open' | 'token' | 'business']>;

type ServiceName = keyof typeof SERVICES;
type CallOf<N extends ServiceName> = (typeof SERVICES)[N][2] extends 'open' ? OpenCall : Call;
type BodyKey = 'authKey' | 'passKey';

type ParamNames<Path> = Path extends `${infer Part}/${infer Rest}`
  ? ParamNames<Part> | ParamNames<Rest>
  : Path extends `:${infer Name}.${string}`
    ? Name
    : Path extends `:${infer Name}`
      ? Name
      : never;

/**
 * Adds a route. In the path, ":name" matches one segment and "*" the rest. `bodyKey` names the key of an encrypted
 * body.
 */
type AddRoute<C> = <Path extends string>(
  path: Path,
  answer: (call: C & { params: Record<ParamNames<Path>, string> }) => unknown,
  bodyKey?: BodyKey,
) => void;
export interface Service<C> {
  get: AddRoute<C>;
  post: AddRoute<C>;
  put: AddRoute<C>;
  del: AddRoute<C>;
}
export type Services = { [N in ServiceName]: Service<CallOf<N>> };

/** Adds the routes of one feature. Its data is in local variables, so a second call restores the sample data. */
export type Feature = (services: Services, world: World) => void;

interface Route {
  service: ServiceName;
  method: string;
  pattern: RegExp;
  answer: (call: Call) => unknown;
  bodyKey?: BodyKey;
}

/** Splits a path into the base path of a service and the rest. The longest base path wins. */
export function locate(pathname: string): { base: string; path: string } | undefined {
  const bases = Object.values(SERVICES).map(([base]) => base);
  const base = bases.filter((each) => pathname.startsWith(`${each}/`)).sort((a, b) => b.length - a.length)[0];
  return base && { base, path: decode(pathname.slice(base.length)) };
}

/** Decodes a path. Returns it unchanged if its encoding is invalid. */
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
          (method: string): AddRoute<Call> =>
          (path, answer, bodyKey) =>
            void this.routes.push({ service, method, pattern: patternOf(path), answer, bodyKey });
        return [service, { get: add('GET'), post: add('POST'), put: add('PUT'), del: add('DELETE') }];
      }),
    ) as unknown as Services;
    for (const feature of features) feature(services, world);
  }

  /** Returns undefined if no route matches. */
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
      if (route.bodyKey) call.body = decryptBody(call.body, keys[route.bodyKey]);
      const data = await route.answer(access === 'open' ? (call as Call) : this.identify(call, access));
      return data instanceof Reply ? data : json(envelope(0, '操作成功', data ?? null));
    } catch (error) {
      if (error instanceof Reply) return error;
      if (error instanceof Refusal) return json(envelope(error.status, error.message, null));
      throw error;
    }
  }

  /** Checks the tokens, and finds the user, the member and the school of a request. */
  private identify(call: OpenCall, access: 'token' | 'business'): Call {
    const { headers, searchParams } = call;
    const session = this.world.sessions.get(searchParams.get('access_token') ?? '');
    if (access === 'business' && (!session || headers['token'] !== session.busToken)) {
      throw json({ error: 'unauthorized', error_description: '登录已失效' }, 401);
    }
    if (!session) throw refuse(1004, '');
    const { account } = session;
    // a request about another person has two `userId`s: that person's and the user's own
    const userIds = searchParams.getAll('userId').filter(Boolean);
    const member = account.members.find(({ id }) => userIds.includes(id));
    if (userIds.length && (!member || !searchParams.getAll('domain').includes(member.domain))) {
      throw refuse(1104, '当前身份不属于该用户');
    }
    const userId = userIds.find((id) => id !== member?.id) ?? member?.id ?? '';
    const { world } = this;
    return {
      ...call,
      query: { ...call.query, userId },
      account,
      // users without a school are refused only if the route reads `member` or `school`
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

function decryptBody(body: Json, key: string): Json {
  try {
    return decrypt(body.body, key);
  } catch {
    throw refuse(400, '请求内容无法解密');
  }
}

function patternOf(path: string): RegExp {
  const source = path
    .replace(/[.+?^${}()|[\]\\]/g, '\\$&')
    .replace('*', '(?<rest>.*)')
    .replace(/:(\w+)/g, '(?<$1>[^/]+)');
  return new RegExp(`^${source}$`);
}
