/*
 * Shows one notice with its attached files and lets the user open or download them. The notice is
 * requested by `id`, or taken from `data` if there is no id, and both paths produce the same reply
 * shape for `loaded`. Each attachment passes through `toFile`, and the open and download handlers
 * take its result, so the size check, label and viewer all work from the same derived values.
 */
import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import type { ViewerFile } from '../../components/files/viewer.page';
import { VgVideoComponent } from '../../components/media/vg-video.component';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { Article } from '../../components/records/article.component';
import { RichText } from '../../components/records/rich-text.component';
import { fileKind, type FileKind } from '../../core/device/media-kinds';
import { UtilService } from '../../core/dialogs/util.service';
import { NavService } from '../../core/navigation/nav.service';
import { getFileSize, getSuffix } from '../../core/texts/texts';
import { MessageService, type NoticeFile, type NoticeMessage } from './message.service';

const KIND_LABELS: Partial<Record<FileKind, string>> = {
  clip: '【视频】',
  picture: '【图片】',
  sheet: '【表格】',
  document: '【文档】',
  slides: '【PPT】',
  sound: '【音频】',
  pdf: '【PDF】',
};
/** In bytes. Above this, only pictures, videos and sound open without a download. */
const PREVIEW_LIMIT = 10 * 1024 * 1024;

@Component({
  selector: 'app-notification-detail-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Article, DatePipe, IonContent, LoadStateComponent, PageHeader, RichText, VgVideoComponent],
  templateUrl: './notification-detail.page.html',
  styleUrl: './notification-detail.page.css',
})
export class NotificationDetailPage {
  readonly id = input<string | number>();
  /** The notice to show if `id` is missing. */
  readonly data = input<NoticeMessage>();

  private readonly messages = inject(MessageService);
  private readonly nav = inject(NavService);
  private readonly util = inject(UtilService);

  /**
   * The id wins even if `data` is passed too, as it is from the notification list. An id of 0 or
   * "" counts as missing. With neither input, the reply is ok with null data and no request is
   * made.
   */
  protected readonly notice = loaded(
    () => ({ id: this.id(), message: this.data() }),
    async ({ id, message }) => (id ? this.messages.notice(id) : { ok: true, data: message ? { message } : null }),
  );
  protected readonly files = computed(() => (this.notice.data()?.fileList ?? []).map(toFile));

  protected openFile({ size, kind, viewer }: ReturnType<typeof toFile>): void {
    // The limit is inclusive: a PDF of exactly 10,485,760 bytes still opens, and one byte more
    // brings up the alert.
    if (size > PREVIEW_LIMIT && !['picture', 'clip', 'sound'].includes(kind)) {
      this.util.presentAlert(`文件过大无法预览 (${viewer.fileSize})，请先下载后查看`);
    } else void this.nav.push('ViewerPage', { data: viewer });
  }

  protected async goToDownload({ viewer }: ReturnType<typeof toFile>): Promise<void> {
    const message = `${viewer.fileName} (${viewer.fileSize})`;
    if (!(await this.util.ask({ header: '确认下载', message, cancel: '取消' }))) return;
    await this.nav.push('FileDownloadPage', { data: viewer });
  }
}

/** Takes the extension from the URL, because the extension in `name` may be wrong. */
function toFile({ id, name = '', path = '', size }: NoticeFile) {
  // The query is cut off first, so that it can't end up in the kind or the extension:
  // "/f/1.pdf?v=2" becomes "/f/1.pdf".
  const fileUrl = path.split('?')[0]!;
  const kind = fileKind(fileUrl);
  // Only the last extension is replaced: "plan.v2.doc" with a URL ending in ".pdf" becomes
  // "plan.v2.pdf". Without a URL, the name stays as it is.
  const fileName = fileUrl ? `${name.replace(/\.[^.]*$/, '')}.${getSuffix(fileUrl)}` : name;
  const viewer: ViewerFile = { id, fileName, fileUrl, fileSize: getFileSize(size) };
  return { size, kind, label: KIND_LABELS[kind] ?? '【其他】', viewer };
}
