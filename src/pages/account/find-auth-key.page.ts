/*
 * Sets a new password with the phone number and code that the earlier steps collected. The shared
 * `form` object holds the fields and their checks, and `login` sends the result. Success ends at
 * the sign-in page, a refusal goes back to the start of the reset, and other failures leave the
 * form in place for another try.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { PageHeader } from '../../components/page/page-header.component';
import { UtilService } from '../../core/dialogs/util.service';
import { NavService } from '../../core/navigation/nav.service';
import { Page } from '../../core/navigation/page';
import { action } from '../../core/requests/action';
import { NewPassword, newPassword } from './new-password.component';
import { OwnAccountService } from './own-account.service';

/** Password reset, last step: the new password. */
@Component({
  selector: 'app-find-auth-key-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [PageHeader, NewPassword],
  template: `
    <ion-header heading="新密码" />
    <form (submit)="login.run(); $event.preventDefault()">
      <app-new-password [form]="form" />
      <button class="main" [attr.aria-disabled]="!form.isAuth()">确定</button>
    </form>
  `,
  styleUrl: './form.css',
})
export class FindAuthKeyPage {
  /**
   * Both values come from `FindAuthVcodePage`, since the reset request needs the code again along
   * with the password.
   */
  readonly data = input.required<{ phone: string; code: string }>();
  readonly page = inject(Page);

  private readonly nav = inject(NavService);
  private readonly account = inject(OwnAccountService);
  private readonly util = inject(UtilService);

  protected readonly form = newPassword();

  protected readonly login = action(
    () => {
      const { phone, code } = this.data();
      // `checkEqual` is called only for a form that passes `isAuth`. Either failure yields
      // undefined, so no request is made.
      if (!this.form.isAuth() || !this.form.checkEqual()) return undefined;
      return this.account.resetPassword(phone, code, this.form.password());
    },
    {
      done: () => {
        this.util.presentToast('修改密码成功');
        // Replaces the whole stack, so going back can't return to the finished reset.
        return this.nav.setRoot('LoginPage');
      },
      failed: async (reply) => {
        this.util.presentToast(reply.message);
        if (!reply.refused) return;
        // After a refusal, the user needs a new code. So this page returns to `FindPasswordPage`, which sends one.
        const codePage = this.nav.find('FindAuthVcodePage');
        // Must happen before this page closes, or closing would reveal the page with the refused
        // code. The page may be absent from the stack, hence the check.
        if (codePage) await this.nav.remove(codePage);
        this.page.closeSoon(undefined, 2000);
      },
    },
  );

  constructor() {
    // Back in the header leaves the reset for the sign-in page. For other ways back the handler
    // returns undefined.
    this.page.handleBack((by) => (by === 'header' ? this.nav.setRoot('LoginPage') : undefined));
  }
}
