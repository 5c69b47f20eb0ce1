/*
 * Runs requests directly through a `Router` over a fresh `World`. Both are created once per
 * client, so changes made by one `send` are visible to the next, and to tests through the returned
 * `world`.
 */
import { features } from './features.ts';
import { json, Router, type Json } from './router.ts';
import { World } from './school.ts';

/** Creates a client for unit tests. `send` sends a request as a user of the primary school, without a network. */
export function testClient(base: string) {
  const world = new World({ log: () => {}, url: '', pagesUrl: '' });
  const router = new Router(world, features);
  const send = async (user: string, path: string, body: Json = {}, method = 'POST'): Promise<Json> => {
    const member = world.member(`primary-${user}`)!;
    const account = world.accounts.find(({ members }) => members.includes(member))!;
    // Signs in for each request, so tests needn't handle tokens.
    const { token, jwtToken } = world.signIn(account);
    const searchParams = new URLSearchParams({
      access_token: token,
      domain: member.domain,
      userId: member.id,
    });
    const call = { method, path, params: {}, query: {}, headers: { token: jwtToken }, raw: Buffer.of() };
    const reply = await router.answer(base, { ...call, searchParams, body });
    // A handler without a result counts as an empty object, so `send` still resolves to JSON.
    return JSON.parse(String((reply ?? json({})).body));
  };
  return { world, send };
}
