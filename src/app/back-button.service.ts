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

  /** Whoever presses twice goes back twice: each press finds what the last one has left. */
  private last: Promise<unknown> = Promise.resolve();

  async listen(): Promise<void> {
    (await this.app()).onBackKey(() => this.press());
  }

  private press(): void {
    if (this.util.cover()) return this.util.dismissLoading();
    this.last = this.last.then(async () => {
      // The question or the page that is just being made is what the user means.
      await Promise.allSettled([this.util.coming, this.nav.settled()]);
      void this.goBack();
      // Its way is taken by then, or its question is on its way.
      await new Promise((taken) => setTimeout(taken));
    });
  }

  private async goBack(): Promise<void> {
    const dialog = dialogInFront();
    if (dialog) return void (await dialog.dismiss(undefined, 'cancel'));
    const page = this.nav.front();
    const stays = page && !EXIT_PAGES.includes(page.name) && (await this.nav.back('key'));
    if (!stays) (await this.app()).exit();
  }
}
