import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { Avatar } from '../../components/avatar.component';
import { PageHeader } from '../../components/page-header.component';
import { NavService } from '../../core/nav.service';
import { ProfileService } from '../../core/profile.service';

/** The user's own profile: every row leads to its change. */
@Component({
  selector: 'app-personal-info-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Avatar, IonContent, PageHeader],
  templateUrl: './personal-info.page.html',
})
export class PersonalInfoPage {
  private readonly nav = inject(NavService);
  protected readonly user = inject(ProfileService).user;

  protected modify(type: 'nickName' | 'realName' | 'address'): void {
    void this.nav.modal('ModifyInfoPage', { type });
  }

  protected addAvatar(): void {}
}
