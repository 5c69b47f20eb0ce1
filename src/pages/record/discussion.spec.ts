/*
 * Checks that `discussionOf` flattens deeply nested replies without repeating them.
 */
import type { ApiService } from '../../core/requests/api.service';
import { DANGER } from './danger';
import { discussionOf } from './discussion';

it('shows each comment once in a chain in which each comment answers the previous one', async () => {
  // Builds the chain recursively: comment 1 contains comment 2, and so on up to 25, which has no
  // children.
  const commentFrom = (id: number): object => ({
    id,
    data: { comment: `${id}` },
    children: id < 25 ? [commentFrom(id + 1)] : [],
  });
  const api = { module: async () => ({ ok: true, data: { children: [commentFrom(1)] } }) } as unknown as ApiService;
  const reply = await discussionOf(api, DANGER, 'danger-1').comments();
  const texts = reply.ok && reply.data.flatMap((one) => [one, ...one.replies]).map(({ text }) => text);
  expect(texts).toEqual(Array.from({ length: 25 }, (_, index) => `${index + 1}`));
  // The 24 replies must have no replies of their own, or they would appear twice.
  expect(reply.ok && reply.data[0]!.replies.some(({ replies }) => replies.length)).toBe(false);
});
