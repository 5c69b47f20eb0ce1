/*
 * Collects a phone number and its SMS code and exchanges them for a token. `sendVerifyCode` goes
 * through `verifyNew`, so a number that is already registered gets a refusal instead of a code.
 * `next` then calls `startRegistration` and, once that has stored the token, opens the password
 * step.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { UtilService } from '../../core/dialogs/util.service';
import { NavService } from '../../core/navigation/nav.service';
import { Page } from '../../core/navigation/page';
import { action } from '../../core/requests/action';
import { valiMobile } from '../../core/texts/texts';
import { CodeField } from './code-field.component';
import { OwnAccountService } from './own-account.service';
import { PhoneField } from './phone-field.component';

/** Registration, first step: the phone number and its SMS code. */
@Component({
  selector: 'app-register-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CodeField, PhoneField],
  template: `
    <form (submit)="next.run(); $event.preventDefault()">
      <h1>请输入手机号码</h1>
      <app-phone-field placeholder="手机号码" [(phone)]="phone" />
      <app-code-field [send]="sendVerifyCode" [(code)]="verifyCode" />
      <button class="main">下一步</button>
      <p class="soft">已经注册过了，<button type="button" class="link" (click)="page.close()">立即登录</button></p>
    </form>
  `,
  styleUrl: './form.css',
})
export class RegisterPage {
  protected readonly page = inject(Page);
  private readonly nav = inject(NavService);
  private readonly account = inject(OwnAccountService);
  private readonly util = inject(UtilService);

  protected readonly phone = signal('');
  protected readonly verifyCode = signal('');

  /**
   * The code field receives this as its `send` input, so it must be an arrow function to keep
   * `this`. Undefined means that no code was requested.
   */
  protected readonly sendVerifyCode = () => {
    if (valiMobile(this.phone())) return this.account.verifyNew(this.phone());
    this.util.presentToast('请输入正确的手机号');
    return undefined;
  };

  protected readonly next = action(
    () => {
      // Both signals are read at submit, so a number edited after the code was sent goes out as
      // edited.
      if (this.phone() && this.verifyCode()) return this.account.startRegistration(this.phone(), this.verifyCode());
      this.util.presentToast(this.phone() ? '请输入验证码' : '请输入手机号码');
      return undefined;
    },
    {
      cover: '验证中',
      silentAfterLeaving: true,
      // Hands the phone number on, because the next page has no field for it. The token travels
      // through `ProfileService` instead.
      done: () => this.nav.push('RegisterSetPasswordPage', { phone: this.phone() }),
    },
  );
}
