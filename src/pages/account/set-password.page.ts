/*
 * Asks for a first password and then opens the tabs. `newPassword` supplies the state that the
 * embedded component edits. `login` tests format, forbidden characters and equality, in this
 * order, before it calls `activate`.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { PageHeader } from '../../components/page/page-header.component';
import { UtilService } from '../../core/dialogs/util.service';
import { NavService } from '../../core/navigation/nav.service';
import { ProfileService } from '../../core/profile.service';
import { action } from '../../core/requests/action';
import { NewPassword, newPassword } from './new-password.component';
import { OwnAccountService } from './own-account.service';

/**
 * Covers half-width and full-width punctuation, so both `a/b` and `a？b` are refused. Add no `g`
 * flag: `test` would then remember its position between calls.
 */
const FORBIDDEN_CHARACTERS = /[\\/*?:"<>|、？：“”《》]/;

/** The first password of a new account, which activates the account. */
@Component({
  selector: 'app-set-password-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [PageHeader, NewPassword],
  template: `
    <ion-header heading="" />
    <form (submit)="login.run(); $event.preventDefault()">
      <p>检测到您的账号还没有设置密码<br />为了安全性，请先设置密码</p>
      <app-new-password [form]="form" />
      <button class="main" [attr.aria-disabled]="!form.isAuth()">确定</button>
    </form>
  `,
  styleUrl: './form.css',
})
export class SetPasswordPage {
  private readonly nav = inject(NavService);
  private readonly profile = inject(ProfileService);
  private readonly account = inject(OwnAccountService);
  private readonly util = inject(UtilService);

  protected readonly form = newPassword();

  protected readonly login = action(
    () => {
      const password = this.form.password();
      // `aria-disabled` only announces the state and doesn't stop a submit, so the format must be
      // tested here too.
      if (!this.form.isAuth()) return undefined;
      if (!FORBIDDEN_CHARACTERS.test(password))
        return this.form.checkEqual() ? this.account.activate(password) : undefined;
      // A forbidden character ends the attempt before `checkEqual` runs, so at most one toast
      // appears.
      this.util.presentToast('密码格式不能包含特殊字符');
      return undefined;
    },
    {
      cover: '设置中',
      done: () => {
        // `activate` doesn't touch the stored profile, so the flag must be set here.
        this.profile.setActive(true);
        return this.nav.setRoot('TabsPage');
      },
      failed: (reply) => this.util.presentToast(reply.refused ? '设置密码失败，请重试！' : reply.message),
    },
  );
}
