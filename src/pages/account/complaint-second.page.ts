/*
 * Combines a phone field with a code field and leads to the third step on submit. The code field
 * calls back into this page through `sendVerifyCode`, which answers from the phone signal alone.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { PageHeader } from '../../components/page/page-header.component';
import { UtilService } from '../../core/dialogs/util.service';
import { NavService } from '../../core/navigation/nav.service';
import type { Reply } from '../../core/requests/api.service';
import { CodeField } from './code-field.component';
import { PhoneField } from './phone-field.component';

/** Account appeal, second step: a phone number and an SMS code. No service sends or checks the code yet. */
@Component({
  selector: 'app-complaint-second-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CodeField, PageHeader, PhoneField],
  template: `
    <ion-header heading="账号申诉" />
    <form (submit)="nav.push('ComplaintThirdPage'); $event.preventDefault()">
      <app-phone-field placeholder="手机号" [(phone)]="phone" />
      <app-code-field [send]="sendVerifyCode" [(code)]="verifyCode" />
      <button class="main">下一步</button>
    </form>
  `,
  styleUrl: './form.css',
})
export class ComplaintSecondPage {
  protected readonly nav = inject(NavService);
  private readonly util = inject(UtilService);
  protected readonly phone = signal('');
  protected readonly verifyCode = signal('');

  /**
   * An arrow function in a field, because the template hands it to `CodeField`, which calls it
   * detached; a normal method would lose `this`.
   */
  protected readonly sendVerifyCode = (): Promise<Reply<unknown>> | undefined => {
    // The ready reply counts as a success, so `CodeField` starts its countdown. With an empty
    // number the toast appears and undefined keeps the countdown from starting.
    if (this.phone()) return Promise.resolve({ ok: true, data: null });
    this.util.presentToast('请输入手机号');
    return undefined;
  };
}
