import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, effect, inject, input, signal, untracked } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { heart, heartOutline } from 'ionicons/icons';
import { ApiService } from '../../core/api.service';
import { NavService } from '../../core/nav.service';
import type { UserProfile } from '../../core/profile.service';
import { publishTimeFormat } from '../../core/times';
import { UtilService } from '../../core/util.service';
import { checkWords } from '../../core/words';
import { Avatar } from '../avatar.component';
import type { Comment, Discussion, Likes } from './discussion';

addIcons({ heart, heartOutline });

/** What people say of a record: likes, comments and answers to them. What can't be loaded is left out in silence. */
@Component({
  selector: 'app-comments',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Avatar, IonIcon, NgTemplateOutlet],
  templateUrl: './comments.component.html',
  styleUrl: './comments.component.css',
  host: { class: 'card' },
})
export class Comments {
  readonly of = input.required<Discussion>();

  private readonly api = inject(ApiService);
  private readonly nav = inject(NavService);
  private readonly util = inject(UtilService);

  protected readonly likes = signal({ isLike: false, likeNum: 0, commentNum: 0 });
  protected readonly comments = signal<readonly Comment[]>([]);
  private readonly profiles = signal<Record<string, UserProfile | undefined>>({});
  protected readonly age = publishTimeFormat;

  constructor() {
    effect(() => {
      const discussion = this.of();
      untracked(() => {
        void discussion.likes().then((reply) => reply.ok && reply.data && this.likes.set(reply.data));
        void this.loadComments();
      });
    });
  }

  protected nameOf({ createBy, name }: Comment): string {
    const profile = this.profiles()[createBy];
    return profile?.nickName || profile?.realName || name;
  }

  protected avatarOf({ createBy }: Comment): string | undefined {
    return this.profiles()[createBy]?.avatar;
  }

  protected async like(): Promise<void> {
    if ((await this.of().like()).ok) this.likes.update(toggled);
  }

  protected async commentLike(comment: Comment): Promise<void> {
    if ((await this.of().likeComment(comment)).ok) this.change(comment.id, toggled);
  }

  /** Writes a comment, or an answer to one. A text that was refused can be gone on with. */
  protected async reply(to?: Comment): Promise<void> {
    for (let draft = ''; ;) {
      const text = await this.nav.modal('CommentModalPage', { name: to && this.nameOf(to), draft });
      if (!text) return;
      const uncover = this.util.presentLoading();
      const reply = await this.of().write(await checkWords(text), to);
      uncover();
      if (reply.ok) break;
      this.util.presentToast(reply.message);
      draft = text;
    }
    this.likes.update((likes) => ({ ...likes, commentNum: likes.commentNum + 1 }));
    await this.loadComments();
  }

  private async loadComments(): Promise<void> {
    const discussion = this.of();
    const reply = await discussion.comments();
    if (!reply.ok || discussion !== this.of()) return;
    this.comments.set(reply.data);
    for (const comment of reply.data) {
      void discussion.likesOf?.(comment).then((likes) => likes.ok && this.change(comment.id, () => likes.data));
    }
    const writers = new Set(reply.data.flatMap((comment) => [comment, ...comment.replies]).map((one) => one.createBy));
    if (!writers.size) return;
    const url = '/v1/profile/findProfilesByDomainUserIds';
    const profiles = await this.api.platform<Record<string, UserProfile> | null>(url, [...writers]);
    if (profiles.ok && profiles.data) this.profiles.set(profiles.data);
  }

  private change(id: string, likes: (comment: Comment) => Likes): void {
    this.comments.update((all) => all.map((one) => (one.id === id ? { ...one, ...likes(one) } : one)));
  }
}

function toggled<T extends Partial<Likes>>(liked: T): T & Likes {
  const { isLike = false, likeNum = 0 } = liked;
  return { ...liked, isLike: !isLike, likeNum: likeNum + (isLike ? -1 : 1) };
}
