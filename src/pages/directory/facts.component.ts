import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { call } from 'ionicons/icons';
import { PhoneCallService } from '../../core/phone-call.service';

addIcons({ call });

/** A name and its value; a telephone number is there to be called. */
export type Fact = readonly [name: string, value: string | undefined, isPhone?: 'phone'];

@Component({
  selector: 'app-facts',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon],
  template: `
    @for (fact of facts(); track $index) {
      @if (fact[2] && fact[1]) {
        <button class="row" (click)="calls.confirmCall(fact[1])">
          <span class="name">{{ fact[0] }}</span>
          <span class="value">{{ fact[1] }}</span>
          <ion-icon name="call" aria-label="拨打电话" />
        </button>
      } @else {
        <div class="row">
          <span class="name">{{ fact[0] }}</span>
          <span class="value">{{ fact[1] }}</span>
        </div>
      }
    }
  `,
  styles: `
    :host {
      display: block;
    }
    .row {
      min-height: 48px;
      padding-block: 8px;
      border-top: 1px solid var(--line);
    }
    button {
      color: var(--blue);
      font-weight: 600;
    }
    button .name {
      font-weight: 400;
    }
    ion-icon {
      flex: none;
      padding: 8px;
      border-radius: 50%;
      background: var(--blue);
      color: #fff;
      font-size: 20px;
    }
  `,
})
export class Facts {
  readonly facts = input.required<readonly Fact[]>();
  protected readonly calls = inject(PhoneCallService);
}
