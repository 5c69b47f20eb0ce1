/*
 * Moves the account to another phone number, confirmed by an SMS code. `sendVerifyCode` requests
 * the code for the typed number, then `rebinding` passes both values to `changeMobile`, which
 * checks the code before it asks for the change. Success only sets `isSuc`; no code here leaves
 * the page.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { checkmarkCircle } from 'ionicons/icons';
import { PageHeader } from '../../components/page/page-header.component';
import { AccountService } from '../../core/account/account.service';
import { UtilService } from '../../core/dialogs/util.service';
import { NavService } from '../../core/navigation/nav.service';
import { action } from '../../core/requests/action';
import { CodeField } from './code-field.component';
import { OwnAccountService } from './own-account.service';
import { PhoneField } from './phone-field.component';

addIcons({ checkmarkCircle });

@Component({
  selector: 'app-rebinding-phone-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CodeField, IonIcon, PageHeader, PhoneField],
  templateUrl: './rebinding-phone.page.html',
  styleUrl: './form.css',
})
export class RebindingPhonePage {
  protected readonly nav = inject(NavService);
  private readonly account = inject(AccountService);
  private readonly ownAccount = inject(OwnAccountService);
  private readonly util = inject(UtilService);

  protected readonly phone = signal('');
  protected readonly verifyCode = signal('');
  protected readonly isSuc = signal(false);

  /**
   * An arrow function keeps `this` when it is handed on as a value. Without a number it returns
   * undefined, and no code is requested.
   */
  protected readonly sendVerifyCode = () => {
    if (this.phone()) return this.account.verify(this.phone());
    this.util.presentToast('请输入手机号');
    return undefined;
  };

  protected readonly rebinding = action(
    () => {
      if (this.phone() && this.verifyCode()) return this.ownAccount.changeMobile(this.phone(), this.verifyCode());
      // Names the first gap: with both fields empty it asks for the phone number, with only the
      // code empty it asks for the code.
      this.util.presentToast(this.phone() ? '请输入验证码' : '请输入手机号码');
      return undefined;
    },
    {
      cover: '提交中',
      done: () => this.isSuc.set(true),
    },
  );
}
