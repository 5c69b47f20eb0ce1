/*
 * Offers WeChat sign-in where `hasWechat` permits it, and shows the version outside production.
 * `loginByWechat` either completes the sign-in with the tokens it gets or passes the result on to
 * the page that binds an account.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { AccountService } from '../../core/account/account.service';
import { WechatService } from '../../core/account/wechat.service';
import { NavService } from '../../core/navigation/nav.service';
import { ProfileService } from '../../core/profile.service';
import { action } from '../../core/requests/action';
import { SettingService } from '../../core/setting.service';

/** The footer of both sign-in pages. Hidden while a keyboard is open, to leave the space to the form. */
@Component({
  selector: 'app-sign-in-footer',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (wechat.hasWechat()) {
      <button class="link" (click)="loginByWechat.run()">微信登录</button>
    }
    @if (testVersion) {
      <p class="soft small">测试版 v{{ testVersion }}</p>
    }
  `,
  styles: `
    :host {
      display: block;
      padding: 16px;
      text-align: center;
    }
    @media (max-height: 480px) {
      :host {
        display: none;
      }
    }
  `,
})
export class SignInFooter {
  private readonly nav = inject(NavService);
  private readonly account = inject(AccountService);
  protected readonly wechat = inject(WechatService);
  /**
   * An empty string hides the version line in production. Elsewhere a null or undefined version
   * falls back to 1.0.0. The value is read once, so a version stored later doesn't appear.
   */
  protected readonly testVersion = inject(SettingService).isProdution
    ? ''
    : (inject(ProfileService).version() ?? '1.0.0');

  /** Opens `AuthWechatPage` if no account is bound to the WeChat user yet. */
  protected readonly loginByWechat = action(
    async () => {
      const found = await this.wechat.AuthWechat();
      // The `token` key tells the two kinds of result apart. Without it, the whole object goes to
      // `AuthWechatPage`, and undefined ends the action without a reply. An empty result opens
      // nothing.
      if (found && 'token' in found) return this.account.completeSignIn(found, '');
      if (found) void this.nav.push('AuthWechatPage', { data: found });
      return undefined;
    },
    { cover: '登录中', silentAfterLeaving: true, done: () => this.nav.setRoot('TabsPage') },
  );
}
