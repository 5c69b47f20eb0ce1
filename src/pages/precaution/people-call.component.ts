import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { Contact } from '../../components/rows/contact.component';
import { PhoneCallService } from '../../core/dialogs/phone-call.service';

/** The name and phone number of a guard or a group member. A tap calls the number. Tags can be passed as content. */
@Component({
  selector: 'app-people-call',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Contact],
  template: `
    <button
      contact
      [name]="name()"
      [phone]="phone()"
      [avatarText]="avatarText()"
      [disabled]="!phone()"
      (click)="calls.confirmCall(phone(), name(), toast())"
    >
      <ng-content />
      <span class="number" [class.soft]="!phone()">{{ phone() || '暂无联系方式' }}</span>
    </button>
  `,
  styles: `
    .number {
      display: block;
      color: var(--blue);
    }
    .number.soft {
      color: var(--text-soft);
    }
  `,
})
export class PeopleCall {
  readonly name = input<string>();
  readonly phone = input<string>();
  /** The avatar shows the last two characters of this text. */
  readonly avatarText = input<string>();
  /** The toast that is shown while the dialler opens. */
  readonly toast = input('');
  protected readonly calls = inject(PhoneCallService);
}
