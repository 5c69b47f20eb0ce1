/*
 * Shows the phone number bound to the user's account and leads on to the page for changing it. It
 * keeps no copy of the user: the template reads the one that ProfileService provides, and the
 * button hands a page name to NavService.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { phonePortraitOutline } from 'ionicons/icons';
import { PageHeader } from '../../components/page/page-header.component';
import { NavService } from '../../core/navigation/nav.service';
import { ProfileService } from '../../core/profile.service';

// The template refers to this icon by its kebab-case name, which addIcons derives from the key.
addIcons({ phonePortraitOutline });

@Component({
  selector: 'app-account-phone-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon, PageHeader],
  template: `
    <ion-header heading="我的账号" />
    <div class="form">
      <ion-icon class="picture" name="phone-portrait-outline" aria-hidden="true" />
      <p class="middle">
        已绑定手机号 <b>{{ user()?.phone }}</b>
      </p>
      <button class="second" (click)="nav.push('RebindingPhonePage')">更换手机号</button>
    </div>
  `,
  styleUrl: './form.css',
})
export class AccountPhonePage {
  protected readonly nav = inject(NavService);
  /**
   * While there is no user, the number stays blank.
   */
  protected readonly user = inject(ProfileService).user;
}
