/*
 * Reads the notices in the phone's database and marks them as read. `all` and `preview` pass their
 * conditions to `list`, which adds the current user and turns an error into a failed `Reply`.
 * `markRead` has no such handling, so its promise rejects on an error.
 */
import { Injectable, inject } from '@angular/core';
import { ProfileService } from '../../../core/profile.service';
import type { Reply } from '../../../core/requests/api.service';
import { SettingService } from '../../../core/setting.service';

/** A notice in the phone's database. The app doesn't store any yet. */
export interface LocalMessage {
  id: string;
  title: string;
  message: string;
  domain?: string;
  /** "URL": `data` is a web address. "APP": `data` is the name of a page. */
  dataType?: string;
  data?: string;
  /**
   * 0 means unread, and `markRead` sets 1.
   */
  isRead: number;
  /** In milliseconds. */
  createTime: number;
}

@Injectable({ providedIn: 'any' })
export class LocalNotices {
  private readonly profile = inject(ProfileService);
  private readonly setting = inject(SettingService);

  all(): Promise<Reply<LocalMessage[]>> {
    // `IS` also matches null with null, which `=` doesn't, so without a user the rows without a
    // `userId` are found.
    return this.list('userId IS ? ORDER BY createTime DESC', []);
  }

  preview(domain: string): Promise<Reply<LocalMessage[]>> {
    return this.list('userId IS ? AND domain = ? LIMIT 2', [domain]);
  }

  async markRead({ id }: LocalMessage): Promise<void> {
    const database = await this.setting.database;
    await database.query('UPDATE message SET isRead = 1 WHERE id = ?', [id]);
  }

  /**
   * `condition` becomes part of the SQL, so variable values belong in `values`. Its first
   * placeholder must be the user's id.
   */
  private async list(condition: string, values: unknown[]): Promise<Reply<LocalMessage[]>> {
    try {
      const database = await this.setting.database;
      const user = this.profile.user()?.id ?? null;
      return { ok: true, data: await database.query(`SELECT * FROM message WHERE ${condition}`, [user, ...values]) };
    } catch (error) {
      return { ok: false, refused: false, status: 0, message: `获取消息失败:${(error as Error).message}` };
    }
  }
}
