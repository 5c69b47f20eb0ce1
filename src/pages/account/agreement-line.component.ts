/*
 * Shows the consent checkbox and two links that open the agreements in the app's browser page. The
 * tick is shared with the host page through a two-way model, and the host decides what it permits.
 */
import { ChangeDetectionStrategy, Component, inject, model } from '@angular/core';
import { NavService } from '../../core/navigation/nav.service';
import { SettingService } from '../../core/setting.service';

/** The checkbox to tick before the sign-in, with links to the agreements. */
@Component({
  selector: 'app-agreement-line',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <label><input type="checkbox" [checked]="agreed()" (change)="agreed.set(!agreed())" />已阅读并</label>同意
    <button type="button" class="link" (click)="openBrowser('agreement')">《用户协议》</button>与
    <button type="button" class="link" (click)="openBrowser('privacy')">《隐私政策》</button>
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      font-size: 14px;
    }
    label {
      display: flex;
      align-items: center;
      min-height: 44px;
    }
    input {
      margin-right: 8px;
    }
    button {
      padding: 0;
    }
  `,
})
export class AgreementLine {
  /**
   * Starts unticked unless the host binds a value, and each change is written back to that
   * binding.
   */
  readonly agreed = model(false);
  private readonly nav = inject(NavService);
  private readonly setting = inject(SettingService);

  protected openBrowser(key: string): void {
    // The template passes 'agreement' or 'privacy'. If the settings hold no entry under that key,
    // the tap does nothing.
    const browser = this.setting.resApi()[key];
    if (browser) void this.nav.push('BrowserPage', { browser });
  }
}
