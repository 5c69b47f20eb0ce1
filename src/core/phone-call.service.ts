/*
 * Shows a phone number for confirmation and, only if the user agrees, opens it as a `tel:` link;
 * without a number, it shows a notice instead.
 */
import { Injectable, inject } from '@angular/core';
import { OTHER_APPS } from './device/other-apps';
import { UtilService } from './util.service';

/** Calls somebody with the phone's own dialler, once the user has seen the number. */
@Injectable({ providedIn: 'root' })
export class PhoneCallService {
  private readonly otherApps = inject(OTHER_APPS);
  private readonly util = inject(UtilService);

  async phoneCall(phone: string | null | undefined): Promise<void> {
    if (!phone) return void this.util.ask({ subHeader: '暂未设置联系号码' });
    // Formats only the displayed text: 12345678901 reads 123-4567-8901, while the link keeps
    // `phone` as passed.
    const subHeader = phone.length === 11 ? phone.replace(/(...)(....)(....)/, '$1-$2-$3') : phone;
    const agreed = await this.util.ask({ header: '即将拨打', subHeader, cancel: '取消', ok: '立即呼叫' });
    if (agreed) await (await this.otherApps()).open(`tel:${phone}`);
  }
}
