/*
 * Adapts the comments and likes of one report to the `Discussion` that the comments component
 * expects. Likes come from the loaded report, while comments are requested when asked for and
 * arranged as threads.
 */
import type { Comment, Discussion } from '../../components/comments/discussion';
import { maskWords } from '../../core/texts/texts';
import { mToMs } from '../../core/texts/times';
import type { BullyingComment, BullyingService } from './bullying.service';
import type { BullyingReport } from './report';

export function discussionOf(service: BullyingService, { id, isLike, likeCount }: BullyingReport): Discussion {
  return {
    // The report already contains its likes.
    likes: () => Promise.resolve({ ok: true, data: { isLike: !!isLike, likeNum: likeCount ?? 0 } }),
    like: (likes) => service.toggleLike(id, likes.isLike),
    async comments() {
      const reply = await service.comments(id);
      return reply.ok ? { ok: true, data: threads(reply.data) } : reply;
    },
    likeComment: (comment) => service.toggleCommentLike(comment.id, !!comment.isLike),
    canLikeReplies: true,
    write: (text, replyTo) => service.comment(id, text, replyTo?.id),
  };
}

/** Puts replies below their comments. The service returns comments and replies in one list. */
function threads(all: readonly BullyingComment[]): Comment[] {
  // Without a parent, it collects the comments whose `parentId` is missing or empty. Both sides
  // are turned into strings, so the ids 5 and "5" match. There are two levels: a reply gets an
  // empty list of replies, which also ends the recursion.
  const repliesTo = (parent?: BullyingComment): Comment[] =>
    all
      .filter(({ parentId }) => `${parentId || ''}` === `${parent?.id ?? ''}`)
      .map((comment) => ({
        id: comment.id,
        createBy: comment.createBy,
        name: comment.updateBy ?? '',
        text: maskWords(comment.content),
        time: mToMs(comment.createTime),
        isLike: comment.isLike,
        likeNum: comment.likeCount,
        replies: parent ? [] : repliesTo(comment),
      }));
  return repliesTo();
}
