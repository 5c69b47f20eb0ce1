import { Injectable, inject } from '@angular/core';
import { OTHER_APPS } from '../device/other-apps';
import { dialable } from '../texts/texts';
import { UtilService } from './util.service';

/** An impatient second tap lands beside the question: that mustn't take it away. */
const STAYS = { cancel: '取消', backdropDismiss: false };

/** Calls somebody with the phone's own dialler. Without a number it says so. */
@Injectable({ providedIn: 'root' })
export class PhoneCallService {
  private readonly otherApps = inject(OTHER_APPS);
  private readonly util = inject(UtilService);

  constructor() {
    // Here before the first tap: to call somebody the phone needs no connection to any server.
    void this.otherApps().catch(() => undefined);
  }

  /** Once the user has seen the number. */
  async phoneCall(phone: string | null | undefined): Promise<void> {
    const subHeader = phone?.length === 11 ? phone.replace(/(...)(....)(....)/, '$1-$2-$3') : phone;
    const question = { ...STAYS, header: '即将拨打', subHeader: subHeader ?? '', ok: '立即呼叫' };
    if (!phone || (await this.util.ask(question))) await this.dial(phone);
  }

  /** Asks in other words, and says whose number it is where that isn't plain. */
  async confirmCall(phone: string | null | undefined, name?: string, said = '正在拨打电话'): Promise<void> {
    if (!phone) return this.dial(phone);
    const subHeader = name ? `${name}(${phone})` : phone;
    if (!(await this.util.ask({ ...STAYS, header: '确认拨打电话', subHeader }))) return;
    this.util.presentToast(said);
    await this.dial(phone);
    // Otherwise it shows once more when the user comes back from the call.
    this.util.dismissToast();
  }

  /** Asks nothing, for when every second counts. */
  async dial(phone: string | null | undefined): Promise<void> {
    const number = dialable(phone);
    if (!number) return void this.util.ask({ subHeader: '暂未设置联系号码' });
    const apps = await this.otherApps();
    if (await apps.open(`tel:${number}`)) return;
    // An iPhone asks before it calls, and reports "取消" as a failure.
    const cancelled = this.util.isIos() && (await apps.has('tel:'));
    if (!cancelled) void this.util.ask({ subHeader: `无法打开拨号界面，请手动拨打：${phone}` });
  }
}
