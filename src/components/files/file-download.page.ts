/*
 * Looks for the attachment in the local download list by its id and downloads it only if there is
 * no entry. `view` tells the template the state: it starts as "downloading" and changes to
 * "finished" or "link". `filepath` must be set before "finished", because `fileRe` opens whatever
 * path it holds. A failed download leaves `view` as it is, shows a message and closes the page.
 */
import { ChangeDetectionStrategy, Component, DestroyRef, afterNextRender, inject, input, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { checkmarkCircle } from 'ionicons/icons';
import { errCode, TransferError } from '../../core/device/transfer-errors';
import { ClipboardService } from '../../core/dialogs/clipboard.service';
import { PermissionService } from '../../core/dialogs/permission.service';
import { UtilService } from '../../core/dialogs/util.service';
import { DownloadService } from '../../core/files/download.service';
import { Page } from '../../core/navigation/page';
import { getSuffix } from '../../core/texts/texts';
import { PageHeader } from '../page/page-header.component';
import type { ViewerFile } from './viewer.page';

addIcons({ checkmarkCircle });

/** Downloads an attachment if necessary, and offers to open it. Leaving cancels the download. */
@Component({
  selector: 'app-file-download-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, IonIcon, PageHeader],
  templateUrl: './file-download.page.html',
  styleUrl: './file-download.page.css',
})
export class FileDownloadPage {
  readonly data = input.required<ViewerFile>();
  readonly page = inject<Page<void>>(Page);

  /** With "link", the page only offers to copy the URL. */
  protected readonly view = signal<'downloading' | 'finished' | 'link'>('downloading');
  /** Progress in percent; undefined if the file size is unknown. */
  protected readonly amount = signal<number | undefined>(undefined);
  /**
   * Empty until a list entry is found or the download has ended.
   */
  private filepath = '';
  /**
   * Its signal stops the download and also tells `fail` that the user has left.
   */
  private readonly leaving = new AbortController();

  private readonly downloads = inject(DownloadService);
  private readonly permission = inject(PermissionService);
  private readonly clipboard = inject(ClipboardService);
  private readonly util = inject(UtilService);

  constructor() {
    inject(DestroyRef).onDestroy(() => this.leaving.abort());
    // Required inputs have no value yet in the constructor, and `myDownLoad` reads `data()` at
    // once, so it has to wait for the first render.
    afterNextRender(() => void this.myDownLoad());
  }

  protected fileRe(): void {
    void this.downloads.openFile(this.filepath);
  }

  protected copyLink(): void {
    const { fileUrl } = this.data();
    if (fileUrl) void this.clipboard.copyToClipboard(fileUrl);
    else this.util.presentToast('获取下载地址失败');
  }

  private async myDownLoad(): Promise<void> {
    const { id, fileUrl } = this.data();
    const known = id ? await this.downloads.getLocalListById(id) : undefined;
    // A failed lookup counts as an empty list here, so `row` is undefined both then and for an id
    // without an entry.
    const [row] = known?.ok ? known.data : [];
    if (row) {
      this.filepath = row.filepath;
      this.view.set('finished');
    } else if (!id || !known?.ok || !fileUrl) {
      // Reached without an id, after a failed lookup or without a URL. In the last case,
      // `copyLink` can only show a message.
      this.view.set('link');
    } else {
      await this.downloadTransfer(id, fileUrl).catch((error) => this.fail(error));
    }
  }

  private async downloadTransfer(id: string, url: string): Promise<void> {
    if (!(await this.permission.requestStorage('下载功能需要开启存储权限'))) {
      throw new TransferError(undefined, '没有权限');
    }
    const { fileName } = this.data();
    const { signal } = this.leaving;
    // For example, 512 of 2048 bytes give 25. A total of 0 gives undefined instead of a division
    // by zero, and the result never exceeds 100.
    const progress = (loaded: number, total: number) =>
      this.amount.set(total ? Math.min(Math.floor((loaded / total) * 100), 100) : undefined);
    const record = await this.downloads.fetch({ url, title: fileName }, { progress, signal });
    this.filepath = record.filepath;
    this.view.set('finished');
    // The file can already be opened at this point, so a failure to store the list entry is only
    // logged and doesn't reach `fail`.
    await this.downloads
      .setLocalFile({ ...record, id, filename: fileName, suffix: getSuffix(url) })
      .catch((error) => console.debug('download list:', error));
  }

  private fail(error: unknown): void {
    // Leaving aborts the download, which can then end here as an error. Without this check, the
    // message would appear after the user has left.
    if (this.leaving.signal.aborted) return;
    this.util.presentToast(`下载失败：${error instanceof TransferError ? error.message : errCode(undefined)}`);
    // The delay leaves time to read the message.
    this.page.closeSoon(undefined, 2000);
  }
}
