/*
 * Shows one fixed announcement with its attachments and lists of readers, all taken from
 * constants, so the page has no loading or failure state. The only interaction is with an
 * attachment, which asks for confirmation first.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { PageHeader } from '../../../components/page/page-header.component';
import { UtilService } from '../../../core/dialogs/util.service';
import { ANNOUNCEMENT, ATTACHMENTS, READ_BY, UNREAD_BY, type AnnouncementAttachment } from './announcements';

/** An announcement. With `mine`, also shows who has read it. */
@Component({
  selector: 'app-announcement-detail-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, PageHeader],
  templateUrl: './announcement-detail.page.html',
  styleUrl: './announcement-detail.page.css',
})
export class AnnouncementDetailPage {
  /**
   * False unless it is set from outside, so a plain opening shows the recipient's view.
   */
  readonly mine = input(false);

  private readonly util = inject(UtilService);
  protected readonly data = ANNOUNCEMENT;
  protected readonly attachmentArray = ATTACHMENTS;
  protected readonly readBy = READ_BY;
  protected readonly unreadBy = UNREAD_BY;

  protected async goToDownload({ title, size }: AnnouncementAttachment): Promise<void> {
    const agreed = await this.util.ask({ header: '确认下载', subHeader: `${title} (${size})`, cancel: '取消' });
    // Declining the question ends the method without a toast.
    if (agreed) this.util.presentToast(`开始下载：${title}`);
  }
}
