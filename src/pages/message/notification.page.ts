/*
 * Lists notifications page by page and opens what a tapped row refers to. `kind` makes the central
 * decision: the sender shown and the tap handler both follow it, so a row's look and its behaviour
 * agree. Notices open in the app's own detail page, while records are looked up through the
 * feature of the app that sent them and may belong to another school.
 */
import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { chevronForward, construct, notifications } from 'ionicons/icons';
import { ListContent } from '../../components/lists/list-content.component';
import { pagedList } from '../../components/lists/paged-list';
import { PageHeader } from '../../components/page/page-header.component';
import { UtilService } from '../../core/dialogs/util.service';
import { featureOf, roleOf } from '../../core/features/features';
import { NavService } from '../../core/navigation/nav.service';
import { ProfileService } from '../../core/profile.service';
import { millisecondsOf } from '../../core/texts/times';
import { RowOf } from '../../directives/row-of.directive';
import { MessageService, type Notification } from './message.service';

addIcons({ chevronForward, construct, notifications });

/** Apps whose notifications have no details to open. */
const WITHOUT_DETAILS = ['defense', 'danger-message', 'campus', 'alarmNotify', 'urgeNotify'];
const REMINDERS = ['equipment_overdue_remind', 'equipment_expire_remind'];

/** The user's notifications from all schools. */
@Component({
  selector: 'app-notification-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DatePipe, IonIcon, ListContent, PageHeader, RowOf],
  templateUrl: './notification.page.html',
  styleUrl: './notification.page.css',
})
export class NotificationPage {
  private readonly nav = inject(NavService);
  private readonly profile = inject(ProfileService);
  private readonly util = inject(UtilService);
  private readonly messages = inject(MessageService);
  /**
   * Local midnight of the day on which the page was created. It isn't updated while the page stays
   * open.
   */
  private readonly today = new Date().setHours(0, 0, 0, 0);

  protected readonly list = pagedList(
    () => undefined,
    (_, page) => this.messages.notifications(page),
  );

  /** Returns what a tap opens, or "plain" if it opens nothing. */
  protected kind({ type, appBundleId = '', recordId }: Notification): 'record' | 'notice' | 'plain' {
    // Checked before the type, so these rows stay plain even if they are marked "BUSINESS".
    // `String` makes the number -1 and the text "-1" match alike.
    if (WITHOUT_DETAILS.includes(appBundleId) || String(recordId) === '-1') return 'plain';
    if (type === 'BUSINESS') return 'record';
    return type === 'TEXT' || type === 'VIDEO' ? 'notice' : 'plain';
  }

  /** Returns the app's name and picture. Notices have no app, and reminders show their title and an icon instead. */
  protected sender(row: Notification): { name: string; icon: string; picture?: string } {
    const own = { name: '消息通知', icon: 'notifications' };
    if (this.kind(row) === 'notice') return own;
    if (REMINDERS.includes(row.appBundleId ?? '')) return { name: row.title || own.name, icon: 'construct' };
    return { ...own, name: row.app?.name || own.name, picture: row.app?.icon };
  }

  protected timeFormat({ createTime }: Notification): string {
    // Midnight itself counts as today: on March 5, a row from 00:00 shows "00:00", and one from
    // 23:59 the evening before shows "03/04 23:59".
    return millisecondsOf(createTime) >= this.today ? 'HH:mm' : 'MM/dd HH:mm';
  }

  protected open(row: Notification): void {
    const kind = this.kind(row);
    if (kind === 'notice') void this.nav.push('NotificationDetailPage', { id: row.recordId, data: row });
    else if (kind === 'record') void this.navToDetail(row);
  }

  private async navToDetail({ appBundleId = '', recordId, domain }: Notification): Promise<void> {
    const page = featureOf(appBundleId)?.detail?.(String(recordId));
    // Uses the relation for the record's own domain, which may differ from the current one. The
    // current domain changes only after the push has succeeded, so a failed attempt leaves the
    // user in the same school. An unknown app, or one without a detail page, ends in the toast.
    if (page && (await this.nav.pushNamed(...page, this.profile.relationIn(domain, roleOf(appBundleId))))) {
      await this.profile.changeDomain(domain);
    } else this.util.presentToast('暂无该应用');
  }
}
