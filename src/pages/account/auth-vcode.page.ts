import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { PageHeader } from '../../components/page-header.component';
import { AccountService } from '../../core/account.service';
import { action } from '../../core/action';
import { NO_CONNECTION } from '../../core/http.service';
import { NavService } from '../../core/nav.service';
import { UtilService } from '../../core/util.service';
import { CodeBoxes } from './code-boxes.component';
import { countdown } from './countdown';

/** Takes the code that was sent and signs in. */
@Component({
  selector: 'app-auth-vcode-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [PageHeader, CodeBoxes],
  templateUrl: './auth-vcode.page.html',
  styleUrl: './login.css',
})
export class AuthVcodePage {
  readonly phone = input('');

  private readonly nav = inject(NavService);
  private readonly account = inject(AccountService);
  private readonly util = inject(UtilService);

  protected readonly verifyCode = signal('');
  protected readonly isAuth = computed(() => this.verifyCode().length === 6);
  protected readonly resend = countdown();

  protected readonly showSend = action(
    () => (this.resend.isTimeout() ? undefined : this.account.verify(this.phone())),
    {
      cover: '发送中',
      done: () => this.resend.start(),
      failed: (reply) => this.util.presentToast(reply.refused ? reply.message : '发送验证码失败，请重试'),
    },
  );

  protected readonly login = action(
    () => (this.isAuth() ? this.account.signIn('CODE', this.verifyCode(), this.phone()) : undefined),
    {
      cover: '登录中',
      done: ({ active }) => (active ? this.nav.setRoot('TabsPage') : this.setPassword()),
      failed: (reply) => {
        this.verifyCode.set('');
        this.util.presentToast(reply.refused ? '验证码错误' : NO_CONNECTION);
      },
    },
  );

  constructor() {
    this.resend.start();
  }

  private async setPassword(): Promise<void> {
    await this.nav.pushNamed('SetPasswordPage');
    this.verifyCode.set('');
  }
}
