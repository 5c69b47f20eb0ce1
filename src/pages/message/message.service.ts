import { Injectable, inject } from '@angular/core';
import { ApiService, listOf, type PagedRows, type Reply } from '../../core/requests/api.service';
import { pathSegment } from '../../core/texts/texts';

export interface Notification {
  /** "BUSINESS" for a notification about a record, "TEXT" or "VIDEO" for a notice. */
  type?: string;
  title?: string;
  message?: string;
  appBundleId?: string;
  /** Id of a record or notice. -1 if there is nothing to open. */
  recordId: string | number;
  domain: string;
  createTime?: number;
  app?: { name?: string; icon?: string };
}

export interface BannerItem {
  url: string;
  /** URL of the external page that a tap opens. */
  actionLink?: string;
}

/** Times are in milliseconds. */
export interface NoticeMessage {
  title?: string;
  /** HTML, or plain text if `type` is "VIDEO". */
  message?: string;
  type?: string;
  sign?: string;
  sendTime?: number;
  createTime?: number;
}

export interface NoticeFile {
  id: string;
  name: string;
  path?: string;
  size: number;
}

export interface Notice {
  message: NoticeMessage;
  fileList?: NoticeFile[];
}

export interface AlarmWarning {
  domainInfo?: { name?: string };
  /** In milliseconds. */
  alarmTime: number;
}

@Injectable({ providedIn: 'any' })
export class MessageService {
  private readonly api = inject(ApiService);

  banner(): Promise<Reply<BannerItem[]>> {
    return listOf(this.api.open('/v1/resource/getResourceCotent', { uri: 'app.index', domainId: '0' }));
  }

  /** Returns the user's notifications from all schools, newest first. */
  notifications(page: number, size = 10): Promise<Reply<PagedRows<Notification>>> {
    return this.api.platform('/v1/notification/search', { page, size, sort: 'createTime DESC' });
  }

  /** Returns null if the sender has withdrawn the notice. */
  async notice(id: string | number): Promise<Reply<Notice | null>> {
    const reply = await this.api.platform<Partial<Notice> | null>(`/v1/message/${pathSegment(id)}/detail`);
    if (!reply.ok) return reply;
    const { message, ...more } = reply.data ?? {};
    return { ok: true, data: message ? { ...more, message } : null };
  }

  alarms(page: number): Promise<Reply<PagedRows<AlarmWarning>>> {
    return this.api.module('danger_url', '/v1/alarm/search', { page, size: 10, sort: 'alarmTime DESC' });
  }
}
