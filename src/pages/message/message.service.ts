import { Injectable, inject } from '@angular/core';
import { ApiService, type PagedRows, type Reply } from '../../core/api.service';

/** A message that the platform keeps for the user; `recordId` -1 speaks of no record. */
export interface Notification {
  id: string;
  type?: 'BUSINESS' | 'TEXT' | 'VIDEO';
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

@Injectable({ providedIn: 'root' })
export class MessageService {
  private readonly api = inject(ApiService);

  /** The pictures at the top of the first tab. */
  banner(): Promise<Reply<BannerItem[]>> {
    return this.api.open('/v1/resource/getResourceCotent', { uri: 'app.index', domainId: '0' });
  }

  /** The user's notifications in all schools, the newest first. */
  notifications(page: number, size = 10): Promise<Reply<PagedRows<Notification>>> {
    return this.api.platform('/v1/notification/search', { page, size, sort: 'createTime DESC' });
  }
}
