/*
 * Keeps a new password and its repetition in two signals that a page creates through `newPassword`
 * and hands to the component as `form`. The two-way bindings write straight into those signals, so
 * the page reads the typed values without listening to events.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { UtilService } from '../../core/dialogs/util.service';
import { PWDRegular } from '../../core/texts/texts';
import { PasswordField } from './password-field.component';

/** The state of a form with a new password and its repetition. */
export function newPassword() {
  // `inject` needs an injection context, so call `newPassword` from a field initializer or a
  // constructor.
  const util = inject(UtilService);
  const password = signal('');
  const rePassword = signal('');
  return {
    password,
    rePassword,
    isAuth: computed(() => PWDRegular.test(password()) && PWDRegular.test(rePassword())),
    // Toasts on a mismatch, so call it on submit, not from a template. `isAuth` doesn't compare
    // the two entries.
    checkEqual(): boolean {
      if (password() !== rePassword()) util.presentToast('两次输入密码不一致！');
      return password() === rePassword();
    },
  };
}

@Component({
  selector: 'app-new-password',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [PasswordField],
  template: `
    <app-password-field isNew placeholder="请输入新密码" [(password)]="form().password" />
    <app-password-field isNew placeholder="请确认新密码" [(password)]="form().rePassword" />
    <p class="soft small">密码必须是6-16位的数字、字符组合（不能是纯数字）</p>
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: 12px;
    }
  `,
})
export class NewPassword {
  readonly form = input.required<ReturnType<typeof newPassword>>();
}
