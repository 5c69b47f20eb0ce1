import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { AccountService } from '../../core/account.service';
import { action } from '../../core/action';
import { NavService, whenShown } from '../../core/nav.service';
import { ProfileService } from '../../core/profile.service';
import { SettingService } from '../../core/setting.service';
import { valiMobile } from '../../core/texts';
import { UtilService } from '../../core/util.service';
import { AgreementLine } from './agreement-line.component';

/** The way into the app: a phone number, to which a code is sent. */
@Component({
  selector: 'app-login-vcode-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AgreementLine],
  templateUrl: './login-vcode.page.html',
  styleUrl: './login.css',
})
export class LoginVcodePage {
  protected readonly nav = inject(NavService);
  private readonly account = inject(AccountService);
  private readonly profile = inject(ProfileService);
  private readonly util = inject(UtilService);

  protected readonly phone = signal('');
  protected readonly isAuth = computed(() => valiMobile(this.phone()));
  protected readonly confirmAgreement = signal(false);
  protected readonly testVersion = inject(SettingService).isProdution ? '' : (this.profile.version() ?? '1.0.0');

  protected readonly sendVerifyCode = action(
    () => {
      if (!this.isAuth()) return undefined;
      if (this.confirmAgreement()) return this.account.verify(this.phone());
      this.util.presentToast('请先阅读并同意协议');
      return undefined;
    },
    {
      cover: '验证中',
      done: () => this.nav.push('AuthVcodePage', { phone: this.phone() }),
      failed: (reply) => this.util.presentToast(reply.refused ? reply.message : '发送验证码失败，请重试'),
    },
  );

  constructor() {
    whenShown(() => this.phone.set(this.profile.getLogPhone()));
  }
}
