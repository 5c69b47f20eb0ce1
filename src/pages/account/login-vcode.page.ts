/*
 * Starts the sign-in by sending a code to a valid phone number once the agreements are accepted.
 * The number then travels to `AuthVcodePage` as a parameter, where the code is entered and the
 * sign-in completed.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { UtilService } from '../../core/dialogs/util.service';
import { preloadPages } from '../../core/navigation/load-ahead';
import { NavService } from '../../core/navigation/nav.service';
import { ProfileService } from '../../core/profile.service';
import { valiMobile } from '../../core/texts/texts';
import { AgreementLine } from './agreement-line.component';
import { PhoneField } from './phone-field.component';
import { sendCode } from './send-code';
import { SignInFooter } from './sign-in-footer.component';

/** Sign-in by SMS code, first step: the phone number. */
@Component({
  selector: 'app-login-vcode-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AgreementLine, PhoneField, SignInFooter],
  templateUrl: './login-vcode.page.html',
  styleUrl: './form.css',
})
export class LoginVcodePage {
  protected readonly nav = inject(NavService);
  private readonly util = inject(UtilService);

  /**
   * Begins with the number that the profile service remembers, so a returning user may not have to
   * type it.
   */
  protected readonly phone = signal(inject(ProfileService).getLogPhone());
  protected readonly isAuth = computed(() => valiMobile(this.phone()));
  protected readonly confirmAgreement = signal(false);

  protected readonly sendVerifyCode = sendCode(
    () => {
      // The number is checked first and fails silently, as the button already shows it. A missing
      // consent needs the toast, because `isAuth` doesn't cover it.
      if (!this.isAuth()) return undefined;
      if (this.confirmAgreement()) return this.phone();
      this.util.presentToast('请先阅读并同意协议');
      return undefined;
    },
    '验证中',
    () => this.nav.push('AuthVcodePage', { phone: this.phone() }),
  );

  constructor() {
    // Includes `AuthVcodePage`, which this page opens itself, and `TabsPage`, where a finished
    // sign-in leads.
    preloadPages(() => ['AuthVcodePage', 'LoginPage', 'TabsPage', 'MessagePage']);
  }
}
