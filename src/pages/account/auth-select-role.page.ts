/*
 * Draws a card with an icon, a radio list of roles and a button, all from data held in the class.
 * No service is injected, and the selected radio is known only to the browser, since no handler
 * reads it back.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { school } from 'ionicons/icons';
import { PageHeader } from '../../components/page/page-header.component';
import { Avatar } from '../../components/rows/avatar.component';

// Registers the icon by name, because the template asks for it only as the string "school".
addIcons({ school });

/** Prototype: the choice of a role for the sign-in. The rows are samples, and the button does nothing. */
@Component({
  selector: 'app-auth-select-role-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Avatar, IonContent, IonIcon, PageHeader],
  template: `
    <ion-header heading="授权登陆" />
    <ion-content>
      <div class="card padded"><ion-icon name="school" aria-hidden="true" /></div>
      <div class="card" role="radiogroup" aria-labelledby="roles">
        <p class="row" id="roles">请选择授权登陆的角色</p>
        @for (person of roles; track person.name) {
          <label class="row">
            <input type="radio" name="role" [checked]="person.checked" />
            <span class="grow">
              {{ person.name }}<br />
              <span class="soft small">{{ person.role }}{{ person.mobile && '（' + person.mobile + '）' }}</span>
            </span>
            <app-avatar />
          </label>
        }
      </div>
      <div class="card"><button class="main">登陆</button></div>
    </ion-content>
  `,
  styles: `
    ion-icon {
      display: block;
      margin: auto;
      color: var(--blue);
      font-size: 80px;
    }
    .row > input {
      flex: none;
      min-height: 0;
      width: 22px;
      height: 22px;
      accent-color: var(--blue);
    }
  `,
})
export class AuthSelectRolePage {
  /**
   * The name is the tracking key of the loop, so it must be unique. Just one row should have
   * `checked` set, as the radios share one group. A null `mobile` drops the brackets: the first
   * row shows its role followed by the number in brackets, the second only 学生.
   */
  protected readonly roles = [
    { name: '林晓燕', role: '教师', mobile: '13800000002', checked: true },
    { name: '沈小禾', role: '学生', mobile: null, checked: false },
  ];
}
