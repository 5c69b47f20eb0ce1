/*
 * Turns a kind of record and the id of one record into the requests for its likes and comments.
 * Creating the object sends nothing; each function sends its request when called, to the service
 * of that kind. Comments arrive as a tree, and `toComment` reduces them to two levels.
 */
import type { Comment, Discussion, Likes } from '../../components/comments/discussion';
import type { ApiService, Reply } from '../../core/requests/api.service';
import { pathSegment } from '../../core/texts/texts';
import type { RecordKind } from './record-kind';

interface CommentNode {
  id: string;
  data: { createBy: string; creator?: { name?: string }; comment: string; createTime?: number };
  children?: CommentNode[];
}

export function discussionOf(
  api: ApiService,
  { service, path, commentLikesPath }: RecordKind,
  recordId: string,
): Discussion {
  // Only for use in URLs. `write` sends the unchanged `recordId`, because it goes into the body.
  const id = pathSegment(recordId);
  const post = <T>(url: string, body = {}) => api.module<T>(service, url, body);
  const commentLike = (comment: Comment, action: string) => `${commentLikesPath}/${pathSegment(comment.id)}/${action}`;
  return {
    likes: () => post(`${path}/like/${id}/info`),
    like: () => post(`${path}/like/${id}/favo`),
    async comments(): Promise<Reply<Comment[]>> {
      const reply = await post<CommentNode | null>(`${path}/comment/${id}/read`);
      // A reply without data or without children gives an empty list, not a failure.
      return reply.ok ? { ok: true, data: (reply.data?.children ?? []).map(toComment) } : reply;
    },
    likesOf: (comment) => post<Likes>(commentLike(comment, 'info')),
    // `isLike` of the comment passed in decides the direction, so it must be current: a liked
    // comment is unliked, any other is liked.
    likeComment: (comment) => post(commentLike(comment, comment.isLike ? 'cancel' : 'create')),
    write: (comment, replyTo) => post(`${path}/comment/create`, { recordId, replyTo: replyTo?.id ?? null, comment }),
  };
}

/**
 * Works from the deepest replies upwards. If A has the reply B, and B has the reply C, B first
 * gets [C]; A then gets [B, C], with B's own list emptied.
 */
function toComment({ id, data, children = [] }: CommentNode): Comment {
  const { createBy, creator, comment: text, createTime: time } = data;
  // Replies to replies are shown on the same level. They must not stay in `reply.replies`, too, because the number of
  // comments would double with each level.
  const replies = children.map(toComment).flatMap((reply) => [{ ...reply, replies: [] }, ...reply.replies]);
  return { id, createBy, name: creator?.name ?? '', text, time, replies };
}
