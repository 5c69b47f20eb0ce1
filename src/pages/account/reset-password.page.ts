/*
 * Changes a password after asking for the old one, the new one and its repetition. `confirm`
 * toasts the first mistake that `problem` finds, or sends the old and new password; the repetition
 * never leaves the page. Success is announced before the page closes. There is no `failed`
 * handler, so failures are left to `action`.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { PageHeader } from '../../components/page/page-header.component';
import { UtilService } from '../../core/dialogs/util.service';
import { Page } from '../../core/navigation/page';
import { ProfileService } from '../../core/profile.service';
import { action } from '../../core/requests/action';
import { PWDRegular } from '../../core/texts/texts';
import { OwnAccountService } from './own-account.service';
import { PasswordField } from './password-field.component';

/** Password change for users who know their current password. */
@Component({
  selector: 'app-reset-password-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [PageHeader, PasswordField],
  templateUrl: './reset-password.page.html',
  styleUrl: './form.css',
})
export class ResetPasswordPage {
  private readonly page = inject(Page);
  private readonly account = inject(OwnAccountService);
  private readonly util = inject(UtilService);

  /**
   * Read once on creation, so a later profile change doesn't show here. Undefined without a user.
   */
  protected readonly phone = inject(ProfileService).user()?.phone;
  protected readonly oldpassword = signal('');
  protected readonly password = signal('');
  protected readonly repassword = signal('');

  protected readonly confirm = action(
    () => {
      const problem = this.problem();
      if (!problem) return this.account.changePassword(this.oldpassword(), this.password());
      this.util.presentToast(problem);
      return undefined;
    },
    {
      cover: '提交中',
      done: () => {
        this.util.presentToast('修改密码成功');
        return this.page.close();
      },
    },
  );

  /**
   * Returns one message at a time, in the order of the checks, or an empty string that lets
   * `confirm` proceed. With only the old password filled in, it asks for the new one. The old
   * password is tested for presence alone; whether it is right shows in the reply.
   */
  private problem(): string {
    if (!this.oldpassword()) return '请填写旧密码';
    if (!this.password()) return '请填写新密码';
    if (!PWDRegular.test(this.password())) return '密码格式不正确';
    if (!this.repassword()) return '请再次填写新密码';
    return this.password() === this.repassword() ? '' : '两次填写的密码不相同';
  }
}
