/*
 * Binds a WeChat user to an existing account by phone number and password. The two fields write
 * into signals, `isAuth` judges them, and submitting the form runs `login`, which sends them with
 * the `unionid` from the page's input. The reply then leads to the tabs or to a toast.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { PageHeader } from '../../components/page/page-header.component';
import type { WechatUser } from '../../core/account/wechat.service';
import { UtilService } from '../../core/dialogs/util.service';
import { NavService } from '../../core/navigation/nav.service';
import { action } from '../../core/requests/action';
import { NO_CONNECTION } from '../../core/requests/http.service';
import { PWDRegular, valiMobile } from '../../core/texts/texts';
import { OwnAccountService } from './own-account.service';
import { PasswordField } from './password-field.component';
import { PhoneField } from './phone-field.component';

@Component({
  selector: 'app-auth-wechat-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [PageHeader, PasswordField, PhoneField],
  template: `
    <ion-header heading="绑定账户" />
    <form (submit)="login.run(); $event.preventDefault()">
      <app-phone-field placeholder="请输入账号" [(phone)]="phone" />
      <app-password-field [(password)]="password" />
      <button class="main" [attr.aria-disabled]="!isAuth()">绑定</button>
    </form>
  `,
  styleUrl: './form.css',
})
export class AuthWechatPage {
  /**
   * Required, so the page must be pushed with `data`. Reading it earlier than Angular sets it
   * would throw, which is why it is read inside the action.
   */
  readonly data = input.required<WechatUser>();

  private readonly nav = inject(NavService);
  private readonly account = inject(OwnAccountService);
  private readonly util = inject(UtilService);

  protected readonly phone = signal('');
  protected readonly password = signal('');
  protected readonly isAuth = computed(() => valiMobile(this.phone()) && PWDRegular.test(this.password()));

  /**
   * The button has only `aria-disabled`, which doesn't block a submit, so the check is repeated
   * here and yields undefined instead of a request.
   */
  protected readonly login = action(
    () => (this.isAuth() ? this.account.bindWechat(this.data().unionid, this.phone(), this.password()) : undefined),
    {
      cover: '绑定中',
      done: ({ active }) => (active ? this.nav.setRoot('TabsPage') : undefined),
      // A refusal is blamed on the input, any other failure on the connection.
      failed: (reply) => this.util.presentToast(reply.refused ? '手机号码或密码错误' : NO_CONNECTION),
    },
  );
}
