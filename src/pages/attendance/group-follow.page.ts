/*
 * Lists followed and other groups on two tabs and lets the user move a group from one to the
 * other. After a confirmation, an action sends the request and, if it succeeds, moves the group
 * within the local `lists` instead of loading them again. The request also passes through
 * `trackChange`, which merges its outcome into the page's result, so whoever opened the page can
 * tell whether to reload.
 */
import { ChangeDetectionStrategy, Component, inject, input, linkedSignal, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { RowWindow } from '../../components/lists/row-window.component';
import { PageHeader } from '../../components/page/page-header.component';
import { Tabs } from '../../components/page/tabs.component';
import { UtilService } from '../../core/dialogs/util.service';
import { Page } from '../../core/navigation/page';
import { ProfileService } from '../../core/profile.service';
import { action } from '../../core/requests/action';
import type { Reply } from '../../core/requests/api.service';
import { AttendanceService, type Group, type Groups } from './attendance.service';
import { kindOf } from './group-kinds';

/**
 * The template compares the chosen tab with the first of these objects by identity, so `tab` must
 * hold an element of this array, not a copy.
 */
const TABS = [{ label: '已关注' }, { label: '未关注' }] as const;

/** The classes or departments that the user follows, and all others. */
@Component({
  selector: 'app-group-follow-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, PageHeader, RowWindow, Tabs],
  template: `
    <ion-header [heading]="kind().groupWord">
      <app-tabs below [tabs]="tabs" [(chosen)]="tab" />
    </ion-header>
    <ion-content>
      @let followed = tab() === tabs[0];
      @let rows = followed ? lists().followed : lists().others;
      @if (rows.length) {
        <app-row-window [rows]="rows" [height]="72" [template]="row" />
      } @else {
        <p class="empty">{{ (followed ? '您还未关注任何' : '您已关注全部') + kind().groupWord }}</p>
      }
      <ng-template #row let-group>
        <div class="group">
          <span class="grow">
            <strong class="cut">{{ group.label }}</strong>
            <span class="soft">{{ group.count }}人</span>
          </span>
          @if (!followed) {
            <button class="link" (click)="follow(group)">关注</button>
          } @else if (group.followId) {
            <button class="link" (click)="unfollow(group)">取消关注</button>
          }
        </div>
      </ng-template>
    </ion-content>
  `,
  styles: `
    .group {
      display: flex;
      align-items: center;
      padding-inline: var(--edge) 8px;
      border-bottom: 1px solid var(--line);
      background: var(--surface);
    }
    strong {
      display: block;
    }
    .link {
      min-width: 88px;
    }
  `,
})
export class GroupFollowPage {
  readonly kind = input.required({ transform: kindOf });
  readonly groups = input<Groups>({ followed: [], others: [] });

  /** Closes with true if the followed groups have changed. */
  readonly page = inject<Page<Promise<boolean>>>(Page);
  private readonly attendance = inject(AttendanceService);
  private readonly profile = inject(ProfileService);
  private readonly util = inject(UtilService);

  protected readonly tabs = TABS;
  protected readonly tab = signal<(typeof TABS)[number]>(TABS[0]);
  /**
   * A writable view of the input. `move` changes it locally, and a new value of `groups` replaces
   * it along with those changes.
   */
  protected readonly lists = linkedSignal(() => this.groups());

  private readonly followAction = action(
    (group: Group) =>
      this.trackChange(this.attendance.follow(this.kind(), this.profile.currentRet()?.domainUserId ?? '', group)),
    {
      cover: '',
      // `follow` is the reply's data and may be null. The group then still moves to the followed
      // ones, but the template shows no button to unfollow it, as that needs a `followId`.
      done: (follow, group) => {
        this.move(group, { ...group, followId: follow?.id }, 'followed');
        this.util.presentToast('添加关注成功');
      },
      failed: () => this.util.presentToast('添加关注失败，请重试'),
    },
  );
  /**
   * The button for this appears only on groups with a `followId`, so the fallback merely satisfies
   * the type.
   */
  private readonly unfollowAction = action(
    (group: Group) => this.trackChange(this.attendance.unfollow(group.followId ?? '')),
    {
      cover: '',
      done: (_, group) => {
        // The old id must be cleared explicitly, or the spread would carry it into the other list.
        this.move(group, { ...group, followId: undefined }, 'others');
        this.util.presentToast('已取消关注');
      },
      failed: () => this.util.presentToast('取消关注失败，请重试'),
    },
  );

  protected async follow(group: Group): Promise<void> {
    if (await this.ask('确认添加关注', group)) await this.followAction.run(group);
  }

  protected async unfollow(group: Group): Promise<void> {
    if (await this.ask('确认取消关注', group)) await this.unfollowAction.run(group);
  }

  /** The user may leave before the reply, so the page's result waits for the reply. */
  private trackChange<T>(reply: Promise<Reply<T>>): Promise<Reply<T>> {
    // The earlier result has to be read before `setResult` replaces it, as each call builds on the
    // one before. If one request succeeds and the next fails, the result is false || true, so the
    // change is still reported. A missing earlier result counts as no change.
    const before = this.page.result;
    this.page.setResult(Promise.all([reply, before]).then(([{ ok }, changed]) => ok || !!changed));
    return reply;
  }

  private ask(header: string, { label }: Group): Promise<boolean> {
    return this.util.ask({ header, subHeader: label, cancel: '取消' });
  }

  /**
   * Takes the group out of both lists and appends `updated` to the end of the list named by
   * `list`.
   */
  private move(group: Group, updated: Group, list: keyof Groups): void {
    // Compares by identity, not by id, so `group` must be the object held in `lists`. The rows of
    // the template pass exactly that object.
    const isOther = (one: Group) => one !== group;
    this.lists.update(({ followed, others }) => {
      const rest = { followed: followed.filter(isOther), others: others.filter(isOther) };
      return { ...rest, [list]: [...rest[list], updated] };
    });
  }
}
