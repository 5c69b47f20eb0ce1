import { Injectable, inject } from '@angular/core';
import { PHONE_APP } from '../core/device/phone-app';
import { dialogInFront } from '../core/dialogs/dialogs';
import { UtilService } from '../core/dialogs/util.service';
import { NavService } from '../core/navigation/nav.service';

/** The back key leaves the app on these pages, even if there are pages below. */
const EXIT_PAGES = ['LoginPage', 'LoginVcodePage'];

/**
 * Handles the phone's back key: closes the cover or the topmost dialog, or goes back a page, or leaves the app if there
 * is no page below.
 */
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
      // A dialog or page that is still opening is the one that the user wants to close.
      await Promise.allSettled([this.util.dialogDisplayed, this.nav.waitForSteps()]);
      void this.goBack();
      // Waits until `goBack` has started a dialog or a navigation step, but not until `goBack` ends: it can ask the
      // user a question, which the next press closes.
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
