/*
 * Collects a new announcement in signals and checks it on submission. Attachments go from the
 * album through shrinking and upload into `attachmentArray`, so the list holds only pictures that
 * have a URL. Recipients come from another page through local storage and are read when this page
 * is shown. Title, content and at least one recipient are required; subtitle, sharing and
 * attachments aren't checked.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { PageHeader } from '../../../components/page/page-header.component';
import { CAMERA } from '../../../core/device/camera';
import { shrinkPicture } from '../../../core/device/pictures';
import { UtilService } from '../../../core/dialogs/util.service';
import { UploadService } from '../../../core/files/upload.service';
import { NavService } from '../../../core/navigation/nav.service';
import { whenShown } from '../../../core/navigation/page';
import { action } from '../../../core/requests/action';
import { readRecipients, type AnnouncementAttachment, type Recipient } from './announcements';

const MAX_ATTACHMENTS = 6;

/** Form for a new announcement. No service receives announcements yet, so submitting only shows a message. */
@Component({
  selector: 'app-announcement-add-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, IonFooter, PageHeader],
  templateUrl: './announcement-add.page.html',
  styleUrl: './announcement-detail.page.css',
  styles: `
    label.block {
      display: block;
    }
    .block > input {
      width: 100%;
      min-height: 44px;
      border: 0;
      outline: 0;
      background: none;
    }
    [role='switch'] {
      margin-inline-start: auto;
    }
  `,
})
export class AnnouncementAddPage {
  private readonly camera = inject(CAMERA);
  private readonly upload = inject(UploadService);
  private readonly util = inject(UtilService);
  protected readonly nav = inject(NavService);

  protected readonly title = signal('');
  protected readonly subtitle = signal('');
  protected readonly content = signal('');
  protected readonly share = signal(false);
  protected readonly attachmentArray = signal<AnnouncementAttachment[]>([]);
  private readonly receive = signal<Recipient[]>([]);
  /**
   * The total includes the person who is named: with four recipients the text is the first one's
   * name followed by "等共4人". Without recipients it is empty.
   */
  protected readonly receiveTxt = computed(() => {
    const first = this.receive()[0];
    const { length } = this.receive();
    return first ? `${first.name} 等共${length}人` : '';
  });

  constructor() {
    // The recipients are chosen on a page that hands them over only through storage, so reading
    // them once at construction would miss a later choice.
    whenShown(() => this.receive.set(readRecipients()));
  }

  protected readonly uploadFile = action((picture: File) => this.upload.send(picture, 'file.jpg', 'image/jpeg'), {
    cover: '上传中',
    silentAfterLeaving: true,
    // The reply supplies only the URL. The size is that of the uploaded file, so it is the size
    // after shrinking, not that of the picture in the album.
    done: ({ url: imgsrc }, picture) =>
      this.attachmentArray.update((attachments) => {
        const id = attachments.length + 1;
        return [...attachments, { id, title: `附件${id}`, imgsrc, size: bytesToSize(picture.size) }];
      }),
    // Without a status, the toast shows a general text instead of the error's own message.
    failed: ({ status, message }) =>
      this.util.presentToast(status ? `保存失败，错误信息：${message}` : '上传失败，请重试'),
  });

  protected async arrAdd(): Promise<void> {
    // Checked before the album opens, so that nobody picks a picture in vain. With five
    // attachments a sixth is accepted; with six the method stops here.
    if (this.attachmentArray().length >= MAX_ATTACHMENTS)
      return this.util.ionAlert(`附件数量最多为${MAX_ATTACHMENTS}个`);
    // The sheet has a single option, whose value is `true`, so a falsy result means that the user
    // chose nothing.
    if (!(await this.util.choose('', [{ text: '选择相册图片', value: true }]))) return;
    const picture = await this.imgPicker();
    if (picture) await this.uploadFile.run(picture);
    else this.util.presentToast('暂时只支持图片上传');
  }

  protected async attDel(file: AnnouncementAttachment): Promise<void> {
    const subHeader = `${file.title} (${file.size})`;
    if (!(await this.util.ask({ header: '确认删除附件', subHeader, cancel: '取消' }))) return;
    // Compares by object identity, so `file` must be the entry from `attachmentArray` itself; a
    // copy with the same values would remove nothing.
    this.attachmentArray.update((attachments) => attachments.filter((one) => one !== file));
  }

  /**
   * Reports only the first thing that is missing, in the order title, content, recipients. A title
   * of spaces counts as entered.
   */
  protected toSubmit(): void {
    if (!this.title()) this.util.ionAlert('请输入标题');
    else if (!this.content()) this.util.ionAlert('请输入通知/公告内容');
    else if (!this.receive().length) this.util.ionAlert('请选择接收人');
    else this.util.ionAlert('通知公告暂未开放发布，内容没有发送');
  }

  /**
   * Returns undefined both when nothing was picked and when the album or the shrinking fails, so
   * `arrAdd` handles these cases with one check and needs no error handling.
   */
  private async imgPicker(): Promise<File | undefined> {
    try {
      const [picture] = await (await this.camera()).choose(1, false);
      return picture && (await shrinkPicture(picture, { side: Infinity, quality: 0.5 }));
    } catch (error) {
      console.debug('album:', error);
      return undefined;
    }
  }
}

function bytesToSize(bytes: number): string {
  // The power of 1024 that fits into the size, used as the index of the unit. For 1536 bytes it is
  // 1, which gives "1.500 KB". For 0 the logarithm is -Infinity, so the next line returns "0 B"
  // without using it.
  const unit = Math.floor(Math.log(bytes) / Math.log(1024));
  return bytes ? `${(bytes / 1024 ** unit).toPrecision(4)} ${['B', 'KB', 'MB', 'GB'][unit]}` : '0 B';
}
