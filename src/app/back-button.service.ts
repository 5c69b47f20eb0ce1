import { Injectable, inject } from '@angular/core';
import { PHONE_APP } from '../core/device/phone-app';
import { dialogInFront } from '../core/dialogs/dialogs';
import { UtilService } from '../core/dialogs/util.service';
import { NavService } from '../core/navigation/nav.service';

/** On these pages, the back key leaves the app, even with pages below. */
const EXIT_PAGES = ['LoginPage', 'LoginVcodePage'];

/** Handles the phone's back key: closes the cover or the topmost dialog, goes back a page, or leaves the app. */
@Injectable({ providedIn: 'root' })
export class BackButtonService {
  private readonly app = inject(PHONE_APP);
  private readonly nav = inject(NavService);
  private readonly util = inject(UtilService);

  /** Each press waits for the previous one, so that two quick presses go back twice. */
  private lastPress: Promise<unknown> = Promise.resolve();

  async listen(): Promise<void> {
    (await this.app()).onBackKey(() => this.press());
  }

  private press(): void {
    if (this.util.cover()) return this.util.dismissLoading();
    this.lastPress = this.lastPress.then(async () => {
      // Waits for a dialog or page that is still opening, because the user wants to close it.
      await Promise.allSettled([this.util.dialogDisplayed, this.nav.waitForSteps()]);
      void this.goBack();
      // Lets `goBack` start, but doesn't wait for its end: `goBack` can ask a question, which the next press closes.
      await new Promise((resolve) => setTimeout(resolve));
    });
  }

  private async goBack(): Promise<void> {
    const dialog = dialogInFront();
    if (dialog) return void (await dialog.dismiss(undefined, 'cancel'));
    const page = this.nav.front();
    const isHandled = page && !EXIT_PAGES.includes(page.name) && (await this.nav.back('key'));
    if (!isHandled) (await this.app()).exit();
  }
}
