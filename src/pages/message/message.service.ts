import { Injectable, inject } from '@angular/core';
import { ApiService, listOf, type PagedRows, type Reply } from '../../core/requests/api.service';
import { pathSegment } from '../../core/texts/texts';

/** A message that the platform keeps for the user; `recordId` -1 speaks of no record. */
export interface Notification {
  /** "BUSINESS" speaks of a record, "TEXT" and "VIDEO" are notices to be read. */
  type?: string;
  title?: string;
  message?: string;
  appBundleId?: string;
  recordId: string | number;
  domain: string;
  createTime?: number;
  app?: { name?: string; icon?: string };
}

export interface BannerItem {
  url: string;
  /** The outside page that a tap opens. */
  actionLink?: string;
}

/** A notice to read. Times are in milliseconds. */
export interface NoticeMessage {
  title?: string;
  /** Markup; the plain text of a notice with a clip. */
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

  /** The pictures at the top of the first tab. */
  banner(): Promise<Reply<BannerItem[]>> {
    return listOf(this.api.open('/v1/resource/getResourceCotent', { uri: 'app.index', domainId: '0' }));
  }

  /** The user's notifications in all schools, the newest first. */
  notifications(page: number, size = 10): Promise<Reply<PagedRows<Notification>>> {
    return this.api.platform('/v1/notification/search', { page, size, sort: 'createTime DESC' });
  }

  /** Nothing for a notice that its sender has taken back. */
  async notice(id: string | number): Promise<Reply<Notice | null>> {
    const reply = await this.api.platform<Partial<Notice> | null>(`/v1/message/${pathSegment(id)}/detail`);
    if (!reply.ok) return reply;
    const { message, ...more } = reply.data ?? {};
    return { ok: true, data: message ? { ...more, message } : null };
  }

  /** The alarms of the current school, the newest first. */
  alarms(page: number): Promise<Reply<PagedRows<AlarmWarning>>> {
    return this.api.module('danger_url', '/v1/alarm/search', { page, size: 10, sort: 'alarmTime DESC' });
  }
}
