/*
 * Asks for a phone number, has a code sent to it and opens the page that checks the code. The
 * number is validated here and then handed on as a page parameter, so the next step doesn't ask
 * again.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { PageHeader } from '../../components/page/page-header.component';
import { NavService } from '../../core/navigation/nav.service';
import { valiMobile } from '../../core/texts/texts';
import { PhoneField } from './phone-field.component';
import { sendCode } from './send-code';

/** Password reset, first step: the phone number. */
@Component({
  selector: 'app-find-password-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [PageHeader, PhoneField],
  template: `
    <ion-header heading="找回密码" />
    <form (submit)="sendVerifyCode.run(); $event.preventDefault()">
      <p>请输入您的手机号码</p>
      <app-phone-field [(phone)]="phone" />
      <button class="main" [attr.aria-disabled]="!isAuth()">获取验证码</button>
    </form>
    <footer class="soft">
      遇到问题？请联系<button class="link" (click)="nav.push('CustomerServicePage')">人工客服</button>
    </footer>
  `,
  styleUrl: './form.css',
})
export class FindPasswordPage {
  protected readonly nav = inject(NavService);
  protected readonly phone = signal('');
  /**
   * Drives the look of the button and also guards the action below.
   */
  protected readonly isAuth = computed(() => valiMobile(this.phone()));

  /**
   * The first function gives the number to send to, or undefined for an invalid one. The last one
   * opens the code page, which starts its own countdown on creation.
   */
  protected readonly sendVerifyCode = sendCode(
    () => (this.isAuth() ? this.phone() : undefined),
    '验证中',
    () => this.nav.push('FindAuthVcodePage', { phone: this.phone() }),
  );
}
