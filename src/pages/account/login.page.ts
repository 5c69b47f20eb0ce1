/*
 * Signs the user in with a phone number and password. The fields and the consent are signals bound
 * in the template, and `login` reads them only when it runs. A success replaces the page stack
 * with the tabs, while a failure keeps the input and shows a toast.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { AccountService } from '../../core/account/account.service';
import { UtilService } from '../../core/dialogs/util.service';
import { NavService } from '../../core/navigation/nav.service';
import { ProfileService } from '../../core/profile.service';
import { action } from '../../core/requests/action';
import { PWDRegular, valiMobile } from '../../core/texts/texts';
import { AgreementLine } from './agreement-line.component';
import { PasswordField } from './password-field.component';
import { PhoneField } from './phone-field.component';
import { SignInFooter } from './sign-in-footer.component';

@Component({
  selector: 'app-login-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AgreementLine, PasswordField, PhoneField, SignInFooter],
  templateUrl: './login.page.html',
  styleUrl: './form.css',
})
export class LoginPage {
  protected readonly nav = inject(NavService);
  private readonly account = inject(AccountService);
  private readonly util = inject(UtilService);

  protected readonly phone = signal(inject(ProfileService).getLogPhone());
  protected readonly password = signal('');
  /**
   * Both parts must hold. The consent is left out on purpose of this check, so that its absence
   * can be explained in a toast.
   */
  protected readonly isAuth = computed(() => valiMobile(this.phone()) && PWDRegular.test(this.password()));
  protected readonly confirmAgreement = signal(false);

  protected readonly login = action(
    () => {
      // Stops incomplete input before the consent is looked at, so the toast about the agreements
      // appears only when it is the last thing in the way.
      if (!this.isAuth()) return undefined;
      if (this.confirmAgreement()) return this.account.signIn('PASSWORD', this.password(), this.phone());
      this.util.presentToast('请先阅读并同意协议');
      return undefined;
    },
    {
      cover: '登录中',
      silentAfterLeaving: true,
      done: () => this.nav.setRoot('TabsPage'),
      // A refusal gets one text for both fields and doesn't tell which of them was wrong.
      failed: (reply) => this.util.presentToast(reply.refused ? '手机号码或密码错误' : reply.message),
    },
  );
}
