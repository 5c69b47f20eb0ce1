/*
 * Keeps comments and likes in memory for one kind of record and serves them under that record's
 * path. Comments form a flat list that is turned into a tree when read, while likes are sets of
 * member ids shared by records and comments. The routes under the record's path call `check`
 * before they read or change anything. The returned functions write to the same state directly,
 * without the checks that the routes make.
 */
import { refuse, requireFields, type Call, type Json, type Service } from './router.ts';
import type { Member } from './school.ts';

interface Comment {
  id: string;
  recordId: string;
  /**
   * Null marks a comment on the record itself; otherwise this is the id of the comment being
   * answered.
   */
  replyTo: string | null;
  comment: string;
  createBy: string;
  creator: { name: string };
  createTime: number;
}
interface CommentNode {
  id: string;
  data: Comment;
  children: CommentNode[];
}

/**
 * Adds the routes for comments, and for likes of records and comments. `check` throws if the user may not see the
 * record.
 */
export function discussion(
  service: Service<Call>,
  path: string,
  commentLikesPath: string,
  check: (id: string, call: Call) => unknown,
) {
  // Only ever appended to. Ids are numbered from its length, so removing an entry would make later
  // ids collide.
  const comments: Comment[] = [];
  /** The ids of members, by the id of the record or comment that they like. */
  const fans = new Map<string, Set<string>>();
  // Stores an empty set on the first lookup, even when just reading, so callers can use the result
  // without a test for undefined.
  const fansOf = (id: string) => fans.get(id) ?? fans.set(id, new Set()).get(id)!;
  const likes = (id: string, { member }: Call) => ({ isLike: fansOf(id).has(member.id), likeNum: fansOf(id).size });
  // Because fans are a set, liking twice counts once, and withdrawing a like that was never given
  // changes nothing.
  const like = (id: string, member: Member, liked = true) =>
    void (liked ? fansOf(id).add(member.id) : fansOf(id).delete(member.id));

  // Inside this function, `comment` is the text and not the function itself.
  const comment = ({ recordId, replyTo, comment }: Json, member: Member, createTime = Date.now()) => {
    const creator = { name: member.name };
    const id = `${path}-comment-${comments.length + 1}`;
    comments.push({ id, recordId, replyTo: replyTo ?? null, comment, createBy: member.id, creator, createTime });
    return id;
  };
  // Calls itself for the replies to each comment and keeps the order of creation. If 2 answers 1
  // and 3 answers nothing, the roots are 1 and 3, with 2 below 1.
  const thread = (recordId: string, replyTo: string | null): CommentNode[] =>
    comments
      .filter((each) => each.recordId === recordId && each.replyTo === replyTo)
      .map((data) => ({ id: data.id, data, children: thread(recordId, data.id) }));

  service.post(`/v1/${path}/comment/:id/read`, (call) => {
    check(call.params.id, call);
    return { children: thread(call.params.id, null) };
  });
  service.post(`/v1/${path}/comment/create`, (call) => {
    const { recordId, replyTo, comment: text } = call.body;
    check(recordId, call);
    requireFields(call.body, 'replyTo');
    if (!text?.trim()) throw refuse(400, '请输入评论内容');
    // A reply must point to a comment on the same record. Otherwise `thread` would never reach it,
    // and it would be stored but not shown.
    if (replyTo && !comments.some((each) => each.id === replyTo && each.recordId === recordId)) {
      throw refuse(404, '该评论已被删除');
    }
    comment(call.body, call.member);
  });

  service.post(`/v1/${path}/like/:id/info`, (call) => {
    const { id } = call.params;
    check(id, call);
    // The number includes replies at any depth, not just the top-level comments.
    return { ...likes(id, call), commentNum: comments.filter(({ recordId }) => recordId === id).length };
  });
  service.post(`/v1/${path}/like/:id/favo`, (call) => {
    const { id } = call.params;
    check(id, call);
    // Switches the like on or off depending on its present state, whereas the create and cancel
    // routes below set a fixed state and can be repeated without effect.
    like(id, call.member, !likes(id, call).isLike);
  });
  service.post(`/v1/${commentLikesPath}/:id/info`, (call) => likes(call.params.id, call));
  service.post(`/v1/${commentLikesPath}/:id/create`, ({ params, member }) => like(params.id, member));
  service.post(`/v1/${commentLikesPath}/:id/cancel`, ({ params, member }) => like(params.id, member, false));

  return { comment, like };
}
