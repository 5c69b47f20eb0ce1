import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { call } from 'ionicons/icons';
import { Avatar } from '../../components/avatar.component';
import { PhoneCallService } from '../../core/phone-call.service';

addIcons({ call });

/** Somebody who protects the school: a tap calls them. Marks stand inside. */
@Component({
  selector: 'app-people-call',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Avatar, IonIcon],
  template: `
    <button class="row" [disabled]="!phone()" (click)="calls.confirmCall(phone(), name(), said())">
      <app-avatar [name]="letters()" />
      <span class="grow">
        <strong>{{ name()?.trim() || '未填写' }}</strong>
        <ng-content />
        <span class="number" [class.soft]="!phone()">{{ phone() || '暂无联系方式' }}</span>
      </span>
      @if (phone()) {
        <ion-icon name="call" aria-label="拨打电话" />
      }
    </button>
  `,
  styles: `
    app-avatar {
      font-size: 20px;
    }
    strong {
      margin-inline-end: 4px;
      font-size: 17px;
    }
    .number {
      display: block;
      color: var(--blue);
    }
    .number.soft {
      color: var(--text-soft);
    }
    ion-icon {
      flex: none;
      padding: 11px;
      border-radius: 50%;
      background: var(--blue);
      color: #fff;
      font-size: 22px;
    }
  `,
})
export class PeopleCall {
  readonly name = input<string>();
  readonly phone = input<string>();
  /** What the picture shows the end of. */
  readonly letters = input<string>();
  /** What is said while the dialler opens. */
  readonly said = input('');
  protected readonly calls = inject(PhoneCallService);
}
