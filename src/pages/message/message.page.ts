import { ChangeDetectionStrategy, Component, computed, effect, inject, signal, untracked } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { checkmarkCircleOutline, chevronForward, mailOutline } from 'ionicons/icons';
import { PageHeader } from '../../components/page/page-header.component';
import { SchoolHead } from '../../components/page/school-head.component';
import { UtilService } from '../../core/dialogs/util.service';
import { featureOf, roleOf } from '../../core/features/features';
import { TodoCount } from '../../core/features/todo-count';
import { preloadPages } from '../../core/navigation/load-ahead';
import { NavService } from '../../core/navigation/nav.service';
import { Page, whenShown } from '../../core/navigation/page';
import { ProfileService } from '../../core/profile.service';
import { listOf } from '../../core/requests/api.service';
import { SettingService } from '../../core/setting.service';
import { Clock } from '../../core/texts/clock';
import { Constants } from '../../core/texts/state-labels';
import { AppIcon } from '../../directives/app-icon.directive';
import { Banner, DEFAULT_PICTURE } from './banner.component';
import { MessageService, type BannerItem, type Notification } from './message.service';

addIcons({ checkmarkCircleOutline, chevronForward, mailOutline });

/** Storage key for the creation time of the newest notification that the user has seen. */
const SEEN_KEY = 'latestMessageTime';

/** The first tab: the user's to-dos and newest notifications. */
@Component({
  selector: 'app-message-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AppIcon, Banner, IonContent, IonIcon, PageHeader, SchoolHead],
  templateUrl: './message.page.html',
  styleUrl: './message.page.css',
  host: { '(document:visibilitychange)': 'refresh()' },
})
export class MessagePage {
  private readonly nav = inject(NavService);
  private readonly messages = inject(MessageService);
  private readonly setting = inject(SettingService);
  private readonly util = inject(UtilService);
  protected readonly page = inject(Page);
  protected readonly profile = inject(ProfileService);
  protected readonly todo = inject(TodoCount);

  /** Pictures of the banner. Empty until the first reply. */
  protected readonly adList = signal<BannerItem[]>([]);
  protected readonly messageList = signal<Notification[] | undefined>(undefined);
  protected readonly messageFailed = signal(false);
  protected readonly hasNewMessage = signal(false);
  /** Help page that is offered to users without notifications. */
  protected readonly introduction = computed(() => this.setting.resApi()['introduction']);
  protected readonly age = inject(Clock).age;

  /**
   * Up to two rows for each app: one for its to-dos, and one for its quick to-dos, which the user may complete with a
   * single form.
   */
  protected readonly rows = computed(() =>
    this.todo.todoAppList().flatMap(({ bundleId, name, icon, info = { totalNum: 0 } }) => {
      const { totalNum, totalState, totalMessage, quickNum = 0, quickState, quickMessage } = info;
      const quick = featureOf(bundleId)?.quick ? quickNum : 0;
      return [
        { bundleId, icon, name, num: totalNum, text: summary(totalState, totalMessage), isQuick: false },
        {
          bundleId,
          icon,
          name: `${name}-快捷处理`,
          num: quick,
          text: summary(quickState, quickMessage),
          isQuick: true,
        },
      ].filter(({ num }) => num);
    }),
  );

  protected readonly mustChooseRelation = computed(
    () => !this.profile.currentRet() && this.profile.relationArr().length > 1,
  );

  constructor() {
    preloadPages(() => (this.messageList()?.length ? ['NotificationPage'] : []));
    whenShown(() => {
      void this.loadAd();
      void this.loadMessage();
    });
    effect(() => {
      if (this.page.shown() && this.mustChooseRelation()) untracked(() => void this.chooseRelation());
    });
  }

  private async loadAd(): Promise<void> {
    const reply = await this.messages.banner();
    if (reply.ok && reply.data.length) this.adList.set(reply.data);
    else if (!this.adList().length) this.adList.set([{ url: DEFAULT_PICTURE }]);
  }

  /** Reloads the messages when the user returns to the app, which may have been hidden since the day before. */
  protected refresh(): void {
    if (!document.hidden && this.page.shown()) void this.loadMessage(true);
  }

  /**
   * Also counts the to-dos if there is a newer message. With `inBackground`, a failure shows no toast, and the red dot
   * stays.
   */
  protected async loadMessage(inBackground = false): Promise<void> {
    const reply = await listOf(this.messages.notifications(0, 2));
    this.messageFailed.set(!reply.ok);
    if (!reply.ok) return !inBackground && this.page.shown() ? this.util.presentLoadFailure(reply.message) : undefined;
    const rows = reply.data;
    const isFirstLoad = !this.messageList();
    this.messageList.set(rows);
    const newest = rows[0]?.createTime ?? 0;
    const isNewer = newest > Number(localStorage.getItem(SEEN_KEY));
    this.hasNewMessage.update((unread) => isNewer || (inBackground && unread));
    if (!isNewer) return;
    localStorage.setItem(SEEN_KEY, String(newest));
    if (!isFirstLoad) void this.todo.loadNotification();
  }

  /** To-dos and reports need a selected relation. */
  protected async chooseRelation(): Promise<void> {
    // `MessageRelationModalPage` reloads the relations. If the selected one is then missing, this method is called
    // while that page is still open.
    if (!this.nav.find('MessageRelationModalPage'))
      await this.nav.modal('MessageRelationModalPage', { refuseBack: true });
  }

  protected async navToMessage(): Promise<void> {
    if (!this.messageList()) return this.messageFailed() ? this.loadMessage() : undefined;
    if (this.messageList()?.length) await this.nav.push('NotificationPage');
    else if (this.introduction()) await this.nav.push('BrowserPage', { browser: this.introduction() });
  }

  protected textOf({ appBundleId = '', title, message }: Notification): string {
    if (appBundleId === 'alarmNotify') return '有一条新的警情预警信息上报';
    const text = title || message || '新消息';
    return ['equipment_overdue_remind', 'equipment_expire_remind'].includes(appBundleId) ? `您收到一条${text}` : text;
  }

  protected async navToDetail({ bundleId, isQuick }: { bundleId: string; isQuick: boolean }): Promise<void> {
    const page = featureOf(bundleId)?.todo;
    const relation = this.profile.relationAs(roleOf(bundleId));
    if (page && (await this.nav.pushNamed(page, isQuick ? { isQuick } : {}, relation))) return;
    this.util.presentToast('暂无该应用');
  }
}

function summary(state?: string, message?: string): string {
  return (state ? `${Constants[state] ?? ''},` : '') + (message || '暂无待办事项');
}
