import { Injectable, inject } from '@angular/core';
import { FILES, type Transfer } from '../device/files';
import { getFileMimeType, getFileType } from '../device/media-kinds';
import { errCode, TRANSFER_CODE, TransferError } from '../device/transfer-errors';
import { PermissionService } from '../dialogs/permission.service';
import { UtilService } from '../dialogs/util.service';
import { ProfileService } from '../profile.service';
import type { Reply } from '../requests/api.service';
import { SettingService } from '../setting.service';
import { createRandomId, fileNameOf, getName, getSuffix, safeFileName } from '../texts/texts';
import { ionDateFormate } from '../texts/times';

/** A downloaded or exported file in the user's list. */
export interface DownloadRecord {
  id: string;
  /** The name in the list. */
  filename: string;
  /** The name of the file in the download folder. */
  filepath: string;
  suffix: string;
  createTime: number;
  userId?: string;
}

export interface DownloadItem {
  url: string;
  title: string;
}

/** Downloads files to the phone, and keeps a list of them for each user. */
@Injectable({ providedIn: 'root' })
export class DownloadService {
  private readonly files = inject(FILES);
  private readonly permission = inject(PermissionService);
  private readonly profile = inject(ProfileService);
  private readonly setting = inject(SettingService);
  private readonly util = inject(UtilService);
  private readonly reservedNames = new Set<string>();

  /** Downloads all files. Adds them to the list only if all downloads succeed. */
  downloadMutiFiles(items: DownloadItem[]): Promise<void> {
    const refusal = errCode({ code: TRANSFER_CODE.noData });
    return this.runTransfer('下载', refusal, async () => {
      const records = await Promise.all(items.map((item) => this.fetch(item)));
      for (const record of records) await this.setLocalFile(record);
    });
  }

  downloadFile(url: string): Promise<void> {
    const title = `${getName(url)}_${ionDateFormate(new Date(), 'yyyyMMddHHmmss')}.${getSuffix(url)}`;
    return this.downloadMutiFiles([{ url, title }]);
  }

  async offerFile(url: string): Promise<void> {
    const sure = await this.util.ask({ header: '确认下载', subHeader: fileNameOf(url), cancel: '取消' });
    if (sure) await this.downloadFile(url);
  }

  async offerExcel(message: string, name: string, url: string): Promise<void> {
    if (!(await this.util.ask({ header: '导出Excel', message, cancel: '取消', ok: '导出' }))) return;
    await this.exportExcel(url, `${name}_${ionDateFormate(new Date(), 'yyyyMMddHHmmss')}.xls`);
  }

  /** Downloads a sheet that a service creates. `url` must contain the token from `HttpService.appendDomainToken`. */
  exportExcel(url: string, title: string): Promise<void> {
    return this.runTransfer('导出', '没有权限', async () => {
      const record = await this.fetch({ url, title }, { headers: { token: this.profile.busToken() ?? '' } });
      await this.checkSheet(record);
      await this.setLocalFile(record);
    });
  }

  /** Downloads a file under an unused name, without adding it to the list. */
  async fetch({ url, title }: DownloadItem, transfer?: Transfer): Promise<DownloadRecord> {
    const filepath = await this.reserveName(safeFileName(title));
    await (await this.files()).fetch(url, filepath, transfer).finally(() => this.reservedNames.delete(filepath));
    return {
      id: createRandomId(),
      filename: title.replace(/\.[^.]*$/, ''),
      filepath,
      suffix: getFileType(title),
      createTime: Date.now(),
    };
  }

  async openFile(name: string): Promise<void> {
    const files = await this.files();
    await files
      .open(safeFileName(name), getFileMimeType(getFileType(name)))
      .catch(() => this.util.presentToast('打开失败，不支持该文件格式'));
  }

  async setLocalFile({ id, filename, filepath, suffix, createTime }: DownloadRecord): Promise<void> {
    const values = [id, filename, filepath, suffix, createTime, this.userId];
    await this.query('INSERT INTO download VALUES (?, ?, ?, ?, ?, ?)', values);
  }

  /** Returns the user's files, the newest first. */
  getLocalList(): Promise<Reply<DownloadRecord[]>> {
    return this.list('userId IS ?', [this.userId]);
  }

  getLocalListById(id: string): Promise<Reply<DownloadRecord[]>> {
    return this.list('userId IS ? AND id = ?', [this.userId, id]);
  }

  /** Removes an entry from the list, and its file unless another entry uses the same file. Returns false on failure. */
  async delLocalFile({ id, filepath }: DownloadRecord): Promise<boolean> {
    try {
      // Two entries can have the same file: if a file was deleted outside the app, a later download may have taken its
      // name.
      const otherEntries = 'SELECT id FROM download WHERE filepath = ? AND NOT (id = ? AND userId IS ?)';
      const isShared = (await this.query(otherEntries, [filepath, id, this.userId])).length > 0;
      if (!isShared) await (await this.files()).remove(safeFileName(filepath));
      await this.query('DELETE FROM download WHERE id = ? AND userId IS ?', [id, this.userId]);
      return true;
    } catch (error) {
      console.debug('delete:', error);
      return false;
    }
  }

  private get userId(): string | null {
    return this.profile.user()?.id ?? null;
  }

  private async list(condition: string, values: unknown[]): Promise<Reply<DownloadRecord[]>> {
    try {
      const sql = `SELECT * FROM download WHERE ${condition} ORDER BY createTime DESC`;
      return { ok: true, data: await this.query<DownloadRecord>(sql, values) };
    } catch (error) {
      return { ok: false, refused: false, status: 0, message: (error as Error).message };
    }
  }

  private async query<T>(sql: string, values: unknown[]): Promise<T[]> {
    const database = await this.setting.database.catch(() => {
      throw new TransferError(undefined, '下载列表正被另一个窗口使用');
    });
    return database.query<T>(sql, values);
  }

  /**
   * Runs `work` under a cover and shows the result in a toast. If the user refuses the storage permission, shows
   * `refusal` instead.
   */
  private async runTransfer(task: '下载' | '导出', refusal: string, work: () => Promise<void>): Promise<void> {
    // Asks first, because the cover would hide the question.
    const granted = await this.permission.requestStorage(`${task}文件需要开启存储权限`);
    if (!granted) return this.util.presentToast(`${task}失败：${refusal}`);
    const uncover = this.util.presentLoading(`${task}中`);
    const outcome = await work().then(
      () => `${task}成功，可在我的下载中查看`,
      (error) => `${task}失败：${error instanceof TransferError ? error.message : errCode(undefined)}`,
    );
    uncover();
    this.util.presentToast(outcome);
  }

  /** Throws an error with the service's reason if the file is JSON instead of a sheet. Also deletes the file then. */
  private async checkSheet({ filepath }: DownloadRecord): Promise<void> {
    const files = await this.files();
    const content = await files.read(filepath);
    if ((await content.slice(0, 1).text()) !== '{') return;
    const answer = await content.text();
    await files.remove(filepath);
    const { message } = JSON.parse(answer) as { message?: string };
    throw new TransferError(undefined, message);
  }

  /** Attachments often have the same name, so the second one gets a number. */
  private async reserveName(name: string): Promise<string> {
    const files = await this.files();
    const [, stem, suffix = ''] = /^(.*?)(\.[^.]*)?$/.exec(name) ?? [];
    for (let count = 1; ; count++) {
      const candidate = count === 1 ? name : `${stem}(${count})${suffix}`;
      if (this.reservedNames.has(candidate)) continue;
      this.reservedNames.add(candidate);
      if (!(await files.has(candidate))) return candidate;
      this.reservedNames.delete(candidate);
    }
  }
}
