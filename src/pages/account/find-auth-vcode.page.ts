/*
 * Checks the SMS code before the user may choose a new password. `CodeEntry` fills `verifyCode`
 * and handles resending, `next` has the service check the code, and a success carries the phone
 * number and code on to the last step. A failure empties the code, which makes `CodeEntry` take
 * the focus again.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { PageHeader } from '../../components/page/page-header.component';
import { UtilService } from '../../core/dialogs/util.service';
import { NavService } from '../../core/navigation/nav.service';
import { action } from '../../core/requests/action';
import { NO_CONNECTION } from '../../core/requests/http.service';
import { hidePhone } from '../../core/texts/texts';
import { CodeEntry } from './code-entry.component';
import { OwnAccountService } from './own-account.service';

/** Password reset, second step: the SMS code. */
@Component({
  selector: 'app-find-auth-vcode-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [PageHeader, CodeEntry],
  template: `
    <ion-header heading="安全检测" />
    <form (submit)="next.run(); $event.preventDefault()">
      <p>为确保是您本人操作，请完成以下验证：</p>
      <p class="soft">我们已经发送了验证码到您的手机<br />{{ fomartPhone() }}</p>
      <app-code-entry [phone]="phone()" [(code)]="verifyCode" />
      <button class="main" [attr.aria-disabled]="!isAuth()">下一步</button>
    </form>
  `,
  styleUrl: './form.css',
})
export class FindAuthVcodePage {
  readonly phone = input('');

  private readonly nav = inject(NavService);
  private readonly account = inject(OwnAccountService);
  private readonly util = inject(UtilService);

  /**
   * The template shows the number only in the form that `hidePhone` returns, while requests use
   * the full one.
   */
  protected readonly fomartPhone = computed(() => hidePhone(this.phone()));
  protected readonly verifyCode = signal('');
  /**
   * Checks the length alone; whether the six characters are right is for the service to say.
   */
  protected readonly isAuth = computed(() => this.verifyCode().length === 6);

  protected readonly next = action(
    () => (this.isAuth() ? this.account.checkCode(this.phone(), this.verifyCode()) : undefined),
    {
      cover: '验证中',
      silentAfterLeaving: true,
      // Passes the code on as well, because `FindAuthKeyPage` sends it again with the new
      // password.
      done: () => this.nav.push('FindAuthKeyPage', { data: { phone: this.phone(), code: this.verifyCode() } }),
      failed: (reply) => {
        // Clears the code after every failure, so after a lost connection the user types it again
        // too.
        this.verifyCode.set('');
        this.util.presentToast(reply.refused ? reply.message : NO_CONNECTION);
      },
    },
  );
}
