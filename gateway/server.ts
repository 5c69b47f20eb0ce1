import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { setTimeout as sleep } from 'node:timers/promises';
import { features } from './features.ts';
import { outsidePage } from './pages.ts';
import { relayAlarms } from './relay.ts';
import { json, locate, Reply, Router, type Json, type OpenCall } from './router.ts';
import { World } from './school.ts';
import { appFileHandler } from './static.ts';

export interface Gateway {
  /** The address of the app and of all services. */
  url: string;
  /** The address of the pages outside the app. They have another origin, as in production. */
  pagesUrl: string;
  /** Restores the sample data and signs all users out. */
  reset(): void;
  close(): Promise<void>;
}

export interface GatewayOptions {
  port?: number;
  pagesPort?: number;
  /** The folder of the built app. */
  app?: string;
  log?: (line: string) => void;
}

/** How to treat the next request to a path. Tests set this with `/_test/next`. */
interface Override {
  path: string;
  status?: number;
  body?: Json;
  /** The delay before the request is handled, in milliseconds. */
  delay?: number;
  /** Whether to close the connection without handling the request. */
  drop?: boolean;
  /** Whether to handle the request, but close the connection without a reply. */
  lose?: boolean;
}

interface Received {
  method: string;
  path: string;
  url: string;
  headers: IncomingMessage['headers'];
  body: Json;
  /** The decrypted body, if the request was encrypted. */
  plain?: Json;
}

const CORS = {
  'Access-Control-Allow-Origin': '*',
  'Access-Control-Allow-Methods': 'GET, HEAD, POST, PUT, DELETE',
  'Access-Control-Allow-Headers': '*, Authorization',
  'Access-Control-Expose-Headers': '*, ETag',
};

export async function startGateway(options: GatewayOptions = {}): Promise<Gateway> {
  const log = options.log ?? (() => {});
  const appFile = options.app ? appFileHandler(options.app) : undefined;
  let world: World;
  let router: Router;
  let overrides: Override[];
  let received: Received[];

  const reset = () => {
    world = new World({ log, url, pagesUrl });
    router = new Router(world, features);
    overrides = [];
    received = [];
  };

  /** Signs in a sample user without the sign-in pages, and returns the tokens. */
  const signIn = (phone: string) => {
    const account = world.account(phone);
    if (!account) throw new Error(`no sample user has the phone ${phone}`);
    return world.signIn(account);
  };

  const testHook = (path: string, body: Json): Reply => {
    if (path === '/_test/next') overrides.push(body);
    else if (path === '/_test/reset') reset();
    else if (path === '/_test/requests') return json(received);
    else if (path === '/_test/session') return json(signIn(body.phone));
    else if (path === '/_test/codes') return json(Object.fromEntries(world.codes));
    else return json({ error: 'unknown hook' }, 404);
    return json({});
  };

  const answer = async (request: IncomingMessage, url: URL): Promise<Reply | undefined> => {
    const raw = await read(request);
    const body = parse(raw);
    const method = request.method === 'HEAD' ? 'GET' : (request.method ?? 'GET');
    if (url.pathname.startsWith('/_test/')) return testHook(url.pathname, body);

    const place = locate(url.pathname);
    if (!place) return (await appFile?.(url.pathname, request.headers)) ?? new Reply('没有这个页面', {}, 404);

    const { base, path } = place;
    const entry: Received = { method, path, url: url.pathname + url.search, headers: request.headers, body };
    received.push(entry);
    const index = overrides.findIndex((next) => next.path === path || next.path === url.pathname);
    const next = index < 0 ? undefined : overrides.splice(index, 1)[0];
    if (next?.delay) await sleep(next.delay);
    if (next?.drop) return undefined;
    if (next && ('body' in next || next.status)) {
      const text = typeof next.body === 'string' ? next.body : next.body == null ? '' : JSON.stringify(next.body);
      return new Reply(text, { 'Content-Type': 'application/json' }, next.status);
    }

    const call: OpenCall = {
      method,
      path,
      params: {},
      query: Object.fromEntries(url.searchParams),
      searchParams: url.searchParams,
      headers: request.headers,
      body,
      raw,
    };
    const reply = await router.answer(base, call);
    if (call.body !== body) entry.plain = call.body;
    if (next?.lose) return undefined;
    if (!reply) log(`没有这个接口：${method} ${url.pathname}`);
    return reply ?? json({ error: 'not_found', error_description: '没有这个接口' }, 404);
  };

  // No timeout: the upload of a video can take many minutes.
  const server = createServer({ requestTimeout: 0 }, async (request, response) => {
    try {
      if (request.method === 'OPTIONS') return void response.writeHead(204, CORS).end();
      const url = new URL(request.url ?? '/', `http://${request.headers.host ?? '127.0.0.1'}`);
      const reply = await answer(request, url);
      // Sends some text, because browsers repeat a request if the connection closes without any data.
      if (!reply) return void request.socket.end('no answer');
      send(request, response, reply, CORS);
    } catch (error) {
      log(`出错了：${request.method} ${request.url?.split('?')[0]}\n${(error as Error).stack}`);
      if (!response.headersSent) response.writeHead(500, CORS);
      response.end();
    }
  });
  const pages = createServer((request, response) => {
    send(request, response, outsidePage(new URL(request.url ?? '/', pagesUrl)));
  });

  const closeRelay = relayAlarms(server);
  const pagesUrl = await listen(pages, options.pagesPort ?? 0);
  const url = await listen(server, options.port ?? 0);
  reset();
  return {
    url,
    pagesUrl,
    reset,
    close: async () => {
      await closeRelay();
      await Promise.all([server, pages].map(stop));
    },
  };
}

function send(
  request: IncomingMessage,
  response: ServerResponse,
  reply: Reply,
  extraHeaders: Record<string, string> = {},
) {
  const body = Buffer.from(reply.body);
  response.writeHead(reply.status, { 'Content-Length': body.length, ...extraHeaders, ...reply.headers });
  response.end(request.method === 'HEAD' ? undefined : body);
}

/** Listens on the port, or on the next free one. Resolves with the address. */
function listen(server: Server, port: number): Promise<string> {
  return new Promise((resolve, reject) => {
    server.on('error', (error: NodeJS.ErrnoException) => {
      if (error.code !== 'EADDRINUSE' || port === 0) return reject(error);
      server.listen(++port, '127.0.0.1');
    });
    server.on('listening', () => resolve(`http://127.0.0.1:${(server.address() as AddressInfo).port}`));
    server.listen(port, '127.0.0.1');
  });
}

function stop(server: Server): Promise<void> {
  return new Promise((resolve) => {
    server.close(() => resolve());
    server.closeAllConnections();
  });
}

async function read(request: IncomingMessage): Promise<Buffer> {
  const chunks: Buffer[] = [];
  for await (const chunk of request) chunks.push(chunk as Buffer);
  return Buffer.concat(chunks);
}

/** Parses a JSON body. Returns {} for other bodies, which routes read from `raw`. */
function parse(raw: Buffer): Json {
  if (raw[0] !== '{'.charCodeAt(0) && raw[0] !== '['.charCodeAt(0)) return {};
  try {
    return JSON.parse(raw.toString());
  } catch {
    return {};
  }
}
