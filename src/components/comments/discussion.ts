import type { Reply } from '../../core/requests/api.service';

export interface Likes {
  isLike: boolean;
  likeNum: number;
}

export interface RecordLikes extends Likes {
  /** How many comments there are, where the service counts them. */
  commentNum?: number;
}

export interface Comment extends Partial<Likes> {
  id: string;
  /** The member who wrote it. */
  createBy: string;
  name: string;
  text: string;
  /** Epoch milliseconds. */
  time?: number;
  replies: Comment[];
}

/** Where the likes and comments of one record are kept. */
export interface Discussion {
  likes(): Promise<Reply<RecordLikes>>;
  /** Likes the record, or takes the like back. */
  like(likes: Likes): Promise<Reply<unknown>>;
  comments(): Promise<Reply<Comment[]>>;
  /** For a service that doesn't tell them with the comments. */
  likesOf?(comment: Comment): Promise<Reply<Likes>>;
  likeComment(comment: Comment): Promise<Reply<unknown>>;
  /** Whether answers to comments can be liked, too. */
  likesAnswers?: true;
  write(text: string, replyTo?: Comment): Promise<Reply<unknown>>;
}
