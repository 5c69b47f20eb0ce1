/*
 * Shows a password input with a button that switches between hidden and readable text. `password`
 * and `plain` are both models, so a parent can bind two fields to one `plain` signal and reveal
 * them together.
 */
import { ChangeDetectionStrategy, Component, booleanAttribute, input, model } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { eye, eyeOffOutline } from 'ionicons/icons';

// Makes the icons available under the kebab-case names of the template: `eyeOffOutline` becomes
// 'eye-off-outline'.
addIcons({ eye, eyeOffOutline });

@Component({
  selector: 'app-password-field',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon],
  template: `
    @if (label()) {
      <span>{{ label() }}</span>
    }
    <input
      #field
      autocapitalize="off"
      spellcheck="false"
      [type]="plain() ? 'text' : 'password'"
      [autocomplete]="isNew() ? 'new-password' : 'current-password'"
      [attr.maxlength]="maxLength()"
      [attr.aria-label]="label() || placeholder()"
      [placeholder]="placeholder()"
      [value]="password()"
      (input)="password.set(field.value)"
    />
    <button
      type="button"
      class="icon"
      aria-label="显示密码"
      [attr.aria-pressed]="plain()"
      (click)="plain.set(!plain())"
    >
      <ion-icon [name]="plain() ? 'eye' : 'eye-off-outline'" aria-hidden="true" />
    </button>
  `,
  styleUrl: './field.css',
})
export class PasswordField {
  readonly password = model('');
  /**
   * If empty, no label is drawn and the placeholder serves as the accessible name.
   */
  readonly label = input('');
  readonly placeholder = input('请输入密码');
  /** Makes phones offer to generate and save a new password. */
  readonly isNew = input(false, { transform: booleanAttribute });
  /**
   * Null removes the `maxlength` attribute and so the limit. Browsers apply it to typing, not to
   * values set by code.
   */
  readonly maxLength = input<number | null>(16);
  readonly plain = model(false);
}
