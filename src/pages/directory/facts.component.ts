/*
 * Lists facts as rows of name and value. A fact marked as a phone number becomes a button that
 * asks `PhoneCallService` to confirm the call, and the others are plain rows that may show a
 * gender.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { call } from 'ionicons/icons';
import { PhoneCallService } from '../../core/dialogs/phone-call.service';
import { Gender } from './gender.component';

// Makes the icon known by name; the template refers to it only as "call".
addIcons({ call });

/** `sign` is "phone" for a number to call, or a gender to show beside a name. */
export type Fact = readonly [name: string, value: string | undefined, sign?: string];

/**
 * The button also requires a value that isn't empty, so `confirmCall` never gets an empty number.
 * A person without a phone gets a plain row with the name of the fact.
 */
@Component({
  selector: 'app-facts',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Gender, IonIcon],
  template: `
    @for (fact of facts(); track $index) {
      @if (fact[2] === 'phone' && fact[1]) {
        <button class="row" (click)="calls.confirmCall(fact[1])">
          <span class="name">{{ fact[0] }}</span>
          <span class="value">{{ fact[1] }} <ion-icon name="call" aria-label="拨打电话" /></span>
        </button>
      } @else {
        <div class="row">
          <span class="name">{{ fact[0] }}</span>
          <span class="value">{{ fact[1] }}</span>
          <app-gender [of]="fact[2]" />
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
      margin-inline-start: 8px;
      vertical-align: middle;
      padding: 8px;
      border-radius: 50%;
      background: var(--blue);
      color: #fff;
      font-size: 20px;
    }
  `,
})
export class Facts {
  /**
   * The order of the array is the order on the page, and rows are tracked by index, so names may
   * repeat.
   */
  readonly facts = input.required<readonly Fact[]>();
  /**
   * Protected instead of private, because the template calls it.
   */
  protected readonly calls = inject(PhoneCallService);
}
