/*
 * Shows the likes and comments of one record and lets the user add to them, leaving the requests
 * to the given `Discussion`. A new discussion loads the record's likes and the comments
 * independently of each other; where comments come without likes, these follow in requests of
 * their own and are kept by comment id. A like changes the held state directly, whereas a posted
 * comment loads the list again. After a failed load, what was shown before stays.
 */
import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, effect, inject, input, signal, untracked } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { heart, heartOutline } from 'ionicons/icons';
import { UtilService } from '../../core/dialogs/util.service';
import { NavService } from '../../core/navigation/nav.service';
import { Page } from '../../core/navigation/page';
import { action } from '../../core/requests/action';
import { fewAtATime } from '../../core/requests/few-at-a-time';
import { Turns } from '../../core/requests/turns';
import { MembersService } from '../../core/school/members.service';
import { Clock } from '../../core/texts/clock';
import { withNumbers } from '../../core/texts/numbers';
import { checkWords } from '../../core/texts/words';
import { RowStretches } from '../lists/row-stretches.component';
import { Member } from '../rows/member.component';
import type { Comment, Discussion, Likes, RecordLikes } from './discussion';

addIcons({ heart, heartOutline });

/** Fields that some services send as strings. */
const NUMERIC_FIELDS = ['likeNum', 'commentNum'];
/**
 * Also supplies the defaults for fields missing from a reply. It has no `commentNum`, so that
 * `count` can tell a missing number from 0.
 */
const NONE: RecordLikes = { isLike: false, likeNum: 0 };

/** The likes and comments of a record, for the end of its detail page. Shows no error if loading fails. */
@Component({
  selector: 'app-comments',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon, Member, NgTemplateOutlet, RowStretches],
  templateUrl: './comments.component.html',
  styleUrl: './comments.component.css',
  host: { class: 'card' },
})
export class Comments {
  readonly of = input.required<Discussion>();

  private readonly members = inject(MembersService);
  private readonly nav = inject(NavService);
  private readonly page = inject(Page);
  private readonly util = inject(UtilService);

  protected readonly likes = signal(NONE);
  protected readonly comments = signal<readonly Comment[]>([]);
  /** Likes by comment id. Kept apart from `comments`, so that a like doesn't render the comment's row again. */
  private readonly commentLikes = signal<Readonly<Record<string, Likes>>>({});
  /**
   * The service's number wins, even if it is 0. Otherwise comments and replies are added up: two
   * comments with 3 and 0 replies give 5.
   */
  protected readonly count = computed(
    () => this.likes().commentNum ?? this.comments().reduce((sum, { replies }) => sum + 1 + replies.length, 0),
  );
  protected readonly age = inject(Clock).age;
  private readonly turns = new Turns();
  /** The texts by the id of the comment to which they reply. The key of a new comment is undefined. */
  private readonly unsentTexts = new Map<string | undefined, string>();

  constructor() {
    effect(() => {
      const discussion = this.of();
      // Untracked, so that only a new discussion loads again, and not a change to some signal read
      // along the way.
      untracked(() => {
        void discussion
          .likes()
          .then((reply) => reply.ok && this.likes.set({ ...NONE, ...withNumbers(reply.data, NUMERIC_FIELDS) }));
        void this.loadComments();
      });
    });
  }

  protected readonly like = action(() => this.of().like(this.likes()), {
    cover: null,
    silentAfterLeaving: true,
    done: () => this.likes.update(toggled),
  });

  protected readonly commentLike = action((comment: Comment) => this.of().likeComment(comment), {
    cover: null,
    silentAfterLeaving: true,
    // Flips the comment as it was passed in, which must therefore carry its current likes, as
    // `withLikes` returns them.
    done: (_, comment) => this.setCommentLikes(comment.id, toggled(comment)),
  });

  /** Lets the user write and post a comment or an answer. After a failure, the user can edit the text. */
  protected async reply(to?: Comment): Promise<void> {
    const name = to && this.members.nameOf(to.createBy, to.name);
    const text = await this.nav.modal('CommentModalPage', { name, draft: this.unsentTexts.get(to?.id) ?? '' });
    // The modal has taken over the draft. Leaving it without a text thus discards the draft, and
    // only another failure stores one again.
    this.unsentTexts.delete(to?.id);
    if (!text) return;
    this.page.hasInput.set(true);
    const uncover = this.util.presentLoading();
    const reply = await this.of().write(await checkWords(text), to);
    const waited = uncover();
    if (reply.ok) {
      // Raises only a number that came from the service; without one, `count` follows from the
      // comments loaded next.
      this.likes.update((likes) =>
        likes.commentNum === undefined ? likes : { ...likes, commentNum: likes.commentNum + 1 },
      );
      return this.loadComments();
    }
    this.util.presentToast(reply.message);
    // Stored before the call below, which reads it as the draft for the same comment.
    this.unsentTexts.set(to?.id, text);
    if (waited) await this.reply(to);
  }

  private async loadComments(): Promise<void> {
    const discussion = this.of();
    const isNewest = this.turns.next();
    const reply = await discussion.comments();
    // A reply overtaken by a newer load is dropped, as it would replace fresher comments with
    // older ones.
    if (!reply.ok || !isNewest()) return;
    this.comments.set(withNumbers(reply.data, NUMERIC_FIELDS));
    // Covers the authors of replies too. It isn't awaited, so the comments don't wait for the
    // members.
    void this.members.load(reply.data.flatMap((one) => [one, ...one.replies]).map(({ createBy }) => createBy));
    // Without `likesOf`, the comments contain their likes.
    if (!discussion.likesOf) return this.commentLikes.set({});
    const readLikes = async (comment: Comment) => {
      const likes = await discussion.likesOf?.(comment);
      if (likes?.ok && likes.data) this.setCommentLikes(comment.id, withNumbers(likes.data, NUMERIC_FIELDS));
    };
    // Asks for the likes of top-level comments only, not of their replies. Each result is stored
    // as it arrives, after this method may have ended.
    void fewAtATime(reply.data, readLikes, { wanted: isNewest });
  }

  protected withLikes(comment: Comment): Comment {
    // Held likes override the comment's own. Without an entry, spreading undefined adds nothing.
    return { ...comment, ...this.commentLikes()[comment.id] };
  }

  private setCommentLikes(id: string, { isLike, likeNum }: Likes): void {
    // Picks out the two fields because callers may pass a whole comment, whose other fields don't
    // belong here.
    this.commentLikes.update((held) => ({ ...held, [id]: { isLike, likeNum } }));
  }
}

/**
 * Returns a copy with the like flipped and the number moved by one: not liked with 4 becomes liked
 * with 5, and back. Missing fields count as not liked with 0, so a first like gives 1.
 */
function toggled<T extends Partial<Likes>>(liked: T): T & Likes {
  const { isLike = false, likeNum = 0 } = liked;
  return { ...liked, isLike: !isLike, likeNum: likeNum + (isLike ? -1 : 1) };
}
