/*
 * Finishes a registration with a password typed twice. `register` first asks `problem` for a
 * mistake and sends the request only if there is none. An active account then leads to `TabsPage`,
 * a number already in use to `LoginPage`.
 */
import { ChangeDetectionStrategy, Component, inject, input, signal } from '@angular/core';
import { UtilService } from '../../core/dialogs/util.service';
import { NavService } from '../../core/navigation/nav.service';
import { action } from '../../core/requests/action';
import { PWDRegular } from '../../core/texts/texts';
import { OwnAccountService } from './own-account.service';
import { PasswordField } from './password-field.component';

const ALREADY_REGISTERED = 2001;

/** Registration, last step: the password. */
@Component({
  selector: 'app-register-set-password-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [PasswordField],
  templateUrl: './register-set-password.page.html',
  styleUrl: './form.css',
})
export class RegisterSetPasswordPage {
  /**
   * `RegisterPage` passes this on navigation; `OwnAccountService.register` needs it to load the
   * profile.
   */
  readonly phone = input('');

  private readonly nav = inject(NavService);
  private readonly account = inject(OwnAccountService);
  private readonly util = inject(UtilService);

  protected readonly password = signal('');
  protected readonly cpassword = signal('');
  protected readonly plain = signal(false);

  protected readonly register = action(
    () => {
      const problem = this.problem();
      if (!problem) return this.account.register(this.phone(), this.password());
      this.util.presentToast(problem);
      return undefined;
    },
    {
      cover: '提交中',
      done: ({ active }) => {
        // The request can succeed and still load a profile that isn't active. In that case no
        // success is announced and the page stays.
        if (!active) return undefined;
        this.util.presentToast('注册成功');
        return this.nav.setRoot('TabsPage');
      },
      // Other failures than `ALREADY_REGISTERED` show the reply's own message and keep the user
      // here to try again.
      failed: ({ status, message }) => {
        this.util.presentToast(status === ALREADY_REGISTERED ? '账号已经存在,请登陆使用' : message);
        return status === ALREADY_REGISTERED ? this.nav.push('LoginPage') : undefined;
      },
    },
  );

  /**
   * Returns the first mistake, or an empty string if there is none. Emptiness is tested before the
   * pattern to give the clearer message, and the repetition is compared last.
   */
  private problem(): string {
    if (!this.password()) return '密码不能为空';
    if (!PWDRegular.test(this.password())) return '密码格式不正确，必须包含字姆，数字，字符其中两种';
    return this.password() === this.cpassword() ? '' : '两次输入的密码不一致';
  }
}
