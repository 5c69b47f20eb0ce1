import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { PageHeader } from '../../components/page/page-header.component';
import { AccountService } from '../../core/account/account.service';
import { UtilService } from '../../core/dialogs/util.service';
import { NavService } from '../../core/navigation/nav.service';
import { action } from '../../core/requests/action';
import { CONNECTION_LOST } from '../../core/requests/api.service';
import { CodeEntry } from './code-entry.component';

/** Sign-in by SMS code, second step: the code. */
@Component({
  selector: 'app-auth-vcode-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [PageHeader, CodeEntry],
  templateUrl: './auth-vcode.page.html',
  styleUrl: './form.css',
})
export class AuthVcodePage {
  readonly phone = input('');

  private readonly nav = inject(NavService);
  private readonly account = inject(AccountService);
  private readonly util = inject(UtilService);

  protected readonly verifyCode = signal('');
  protected readonly isAuth = computed(() => this.verifyCode().length === 6);

  protected readonly login = action(
    () => (this.isAuth() ? this.account.signIn('CODE', this.verifyCode(), this.phone()) : undefined),
    {
      cover: '登录中',
      silentAfterLeaving: true,
      done: async ({ active }) => {
        if (active) return this.nav.setRoot('TabsPage');
        await this.nav.push('SetPasswordPage');
        this.verifyCode.set('');
      },
      failed: ({ refused, message }) => {
        // `CONNECTION_LOST` means that the service accepted the code, but the profile failed to load. The user can try
        // again with the same code, because `AccountService` has kept the reply.
        if (message !== CONNECTION_LOST) this.verifyCode.set('');
        this.util.presentToast(refused ? '验证码错误' : message);
      },
    },
  );
}
