import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { call } from 'ionicons/icons';
import { Avatar } from './avatar.component';

addIcons({ call });

/**
 * Somebody to be called with a tap anywhere on the row; what else is known of the person stands inside. The page says
 * what a tap asks first: `<button contact [name]="…" [phone]="…" (click)="calls.phoneCall(…)">`.
 */
@Component({
  selector: 'button[contact]',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Avatar, IonIcon],
  template: `
    <app-avatar [name]="letters() ?? (name()?.trim() || '其他')" />
    <span class="grow">
      <strong>{{ name()?.trim() || '未填写' }}</strong>
      <ng-content />
    </span>
    @if (phone()) {
      <ion-icon name="call" aria-label="拨打电话" />
    }
  `,
  styles: `
    :host {
      container-type: inline-size;
    }
    /* Beside enlarged text the number needs its room. */
    @container (max-width: 19ch) {
      app-avatar {
        display: none;
      }
    }
    strong {
      margin-inline-end: 8px;
    }
    ion-icon {
      flex: none;
      padding: 10px;
      border-radius: 50%;
      background: var(--blue);
      color: #fff;
      font-size: 1.375em;
    }
  `,
  host: { class: 'row' },
})
export class Contact {
  readonly name = input<string>();
  readonly phone = input<string>();
  /** What the picture shows the end of, if not of the name. */
  readonly letters = input<string>();
}
