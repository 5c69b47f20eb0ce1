import { Injectable, inject } from '@angular/core';
import { PHONE_APP } from '../core/device/phone-app';
import { dialogInFront } from '../core/dialogs/dialogs';
import { UtilService } from '../core/dialogs/util.service';
import { NavService } from '../core/navigation/nav.service';

/** Going back from these leaves the app, whatever lies below. */
const EXIT_PAGES = ['LoginPage', 'LoginVcodePage'];

/** What the phone's back key does: it closes what lies on top, then goes back a page, and at the end leaves the app. */
@Injectable({ providedIn: 'root' })
export class BackButtonService {
  private readonly app = inject(PHONE_APP);
  private readonly nav = inject(NavService);
  private readonly util = inject(UtilService);

  async listen(): Promise<void> {
    (await this.app()).onBackKey(() => void this.press());
  }

  private async press(): Promise<void> {
    if (this.util.cover()) return this.util.dismissLoading();
    // The question or the page that is just being made is what the user means.
    await Promise.allSettled([this.util.coming, this.nav.coming]);
    const dialog = dialogInFront();
    if (dialog) return void (await dialog.dismiss(undefined, 'cancel'));
    const page = this.nav.front();
    const stays = page && !EXIT_PAGES.includes(page.name) && (await this.nav.back('key'));
    if (!stays) (await this.app()).exit();
  }
}
