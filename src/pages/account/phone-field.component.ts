import { ChangeDetectionStrategy, Component, input, model } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { closeCircle } from 'ionicons/icons';

addIcons({ closeCircle });

/** A mobile number. */
@Component({
  selector: 'app-phone-field',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon],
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
        <ion-icon name="close-circle" />
      </button>
    }
  `,
  styleUrl: './field.css',
})
export class PhoneField {
  readonly phone = model('');
  readonly placeholder = input('请输入手机号');

  /** Numbers from the address book come with blanks, and some with the country's. */
  protected checkPhone(field: HTMLInputElement): void {
    field.value = field.value.replace(/^\+86|[\s-]/g, '').slice(0, 11);
    this.phone.set(field.value);
  }
}
