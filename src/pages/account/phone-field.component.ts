/*
 * Offers a phone number input with a fixed +86 in front, which never enters the `phone` model, and
 * a clear button while the model isn't empty.
 */
import { ChangeDetectionStrategy, Component, input, model } from '@angular/core';
import { PHONE_EXTRAS } from '../../core/texts/texts';

/** Uses an inline SVG, so that `LoginVcodePage` needn't load `ion-icon`. */
@Component({
  selector: 'app-phone-field',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <span class="soft">+86</span>
    <input
      #field
      type="tel"
      inputmode="numeric"
      autocomplete="tel-national"
      aria-label="手机号"
      [placeholder]="placeholder()"
      [value]="phone()"
      (input)="checkPhone(field)"
    />
    @if (phone()) {
      <button type="button" class="icon" aria-label="清除" (click)="phone.set('')">
        <svg viewBox="0 0 24 24" width="24" fill="currentColor" fill-rule="evenodd" aria-hidden="true">
          <path
            d="M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18ZM9 7.6l3 3 3-3L16.4 9l-3 3 3 3-1.4 1.4-3-3-3 3L7.6 15l3-3-3-3Z"
          />
        </svg>
      </button>
    }
  `,
  styleUrl: './field.css',
})
export class PhoneField {
  readonly phone = model('');
  readonly placeholder = input('请输入手机号');

  protected checkPhone(field: HTMLInputElement): void {
    // Writes to the input itself, because an unchanged signal triggers no refresh: with 11 digits
    // present, a 12th is cut off, the model stays equal, and the extra digit would remain visible.
    // Filtering comes first, so removed characters don't use up the 11 places.
    field.value = field.value.replace(PHONE_EXTRAS, '').slice(0, 11);
    this.phone.set(field.value);
  }
}
