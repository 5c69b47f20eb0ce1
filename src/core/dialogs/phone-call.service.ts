import { Injectable, inject } from '@angular/core';
import { OTHER_APPS } from '../device/other-apps';
import { dialable } from '../texts/texts';
import { UtilService } from './util.service';

/** With `backdropDismiss: true`, an impatient second tap on the page's call button would close the alert. */
const QUESTION_OPTIONS = { cancel: '取消', backdropDismiss: false };

/** Calls people with the phone's dialler. Shows a message if there is no number. */
@Injectable({ providedIn: 'root' })
export class PhoneCallService {
  private readonly otherApps = inject(OTHER_APPS);
  private readonly util = inject(UtilService);

  constructor() {
    // Loads the code for opening the dialler before the first call, because the browser may be offline by then.
    void this.otherApps().catch(() => undefined);
  }

  /** Calls a number after the user has confirmed it. */
  async phoneCall(phone: string | null | undefined): Promise<void> {
    const subHeader = phone?.length === 11 ? phone.replace(/(...)(....)(....)/, '$1-$2-$3') : phone;
    const question = { ...QUESTION_OPTIONS, header: '即将拨打', subHeader: subHeader ?? '', ok: '立即呼叫' };
    if (!phone || (await this.util.ask(question))) await this.dial(phone);
  }

  /** Like `phoneCall`, but asks with the person's name and shows a toast while the dialler opens. */
  async confirmCall(phone: string | null | undefined, name?: string, toast = '正在拨打电话'): Promise<void> {
    if (!phone) return this.dial(phone);
    const subHeader = name ? `${name}(${phone})` : phone;
    if (!(await this.util.ask({ ...QUESTION_OPTIONS, header: '确认拨打电话', subHeader }))) return;
    this.util.presentToast(toast);
    await this.dial(phone);
    // Otherwise the toast would still be visible when the user returns from the call.
    this.util.dismissToast();
  }

  /** Calls a number without asking first. */
  async dial(phone: string | null | undefined): Promise<void> {
    const number = dialable(phone);
    if (!number) return void this.util.ask({ subHeader: '暂未设置联系号码' });
    const apps = await this.otherApps();
    if (await apps.open(`tel:${number}`)) return;
    // On iOS, a call fails if the user taps "取消" or if there is no dialler.
    const cancelled = this.util.isIos() && (await apps.has('tel:'));
    if (!cancelled) void this.util.ask({ subHeader: `无法打开拨号界面，请手动拨打：${phone}` });
  }
}
