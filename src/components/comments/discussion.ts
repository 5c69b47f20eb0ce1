import type { Reply } from '../../core/requests/api.service';

export interface Likes {
  isLike: boolean;
  likeNum: number;
}

export interface RecordLikes extends Likes {
  commentNum?: number;
}

export interface Comment extends Partial<Likes> {
  id: string;
  /** Id of the member who wrote the comment. */
  createBy: string;
  name: string;
  text: string;
  /** Epoch milliseconds. */
  time?: number;
  replies: Comment[];
}

/** The requests for the likes and comments of one record. */
export interface Discussion {
  likes(): Promise<Reply<RecordLikes>>;
  /** Likes the record, or takes the like back. `likes` is the current state. */
  like(likes: Likes): Promise<Reply<unknown>>;
  comments(): Promise<Reply<Comment[]>>;
  /** Loads the likes of a comment, for services whose `comments` don't include them. */
  likesOf?(comment: Comment): Promise<Reply<Likes>>;
  likeComment(comment: Comment): Promise<Reply<unknown>>;
  canLikeReplies?: true;
  write(text: string, replyTo?: Comment): Promise<Reply<unknown>>;
}
