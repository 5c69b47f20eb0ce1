import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonFooter } from '@ionic/angular/ion-footer';
import { PHONE_APP } from '../../core/device/phone-app';
import { UtilService } from '../../core/dialogs/util.service';
import { NavService } from '../../core/navigation/nav.service';
import { Page } from '../../core/navigation/page';
import { SettingService } from '../../core/setting.service';

/** Asks for consent to the privacy policy on the first start, and after each change. */
@Component({
  selector: 'app-agreement-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonFooter],
  templateUrl: './agreement.page.html',
  styleUrl: './agreement.page.css',
})
export class AgreementPage {
  readonly page = inject<Page<'agree'>>(Page);
  /** Whether the policy has changed since the user agreed. */
  readonly refresh = input(false);

  private readonly nav = inject(NavService);
  private readonly setting = inject(SettingService);
  private readonly util = inject(UtilService);
  private readonly phoneApp = inject(PHONE_APP);
  protected readonly isAndroid = this.util.isAndroid();

  constructor() {
    // Going back exits the app. If the app can't exit, the page stays open.
    this.page.askBeforeLeaving(async () => {
      (await this.phoneApp()).exit();
      return false;
    });
  }

  protected openBrowser(key: string): void {
    const browser = this.setting.resApi()[key];
    if (browser) void this.nav.push('BrowserPage', { browser });
  }

  protected async handlePrivacy(state: 'agree' | 'disagree'): Promise<void> {
    if (state === 'agree') return this.page.close(state);
    const leaves = await this.util.ask({
      message: '很抱歉，若您不同意《隐私政策》，我们将无法正常为您服务。',
      cancel: '再次阅读',
      ok: '退出应用',
      backdropDismiss: false,
    });
    if (leaves) (await this.phoneApp()).exit();
  }
}
