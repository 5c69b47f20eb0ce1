/*
 * Shows the user's name and leads to further pages. `beforePush` lets only a loaded user through
 * to the pages that it accepts, while the protected services are open to the template for direct
 * use.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import {
  downloadOutline,
  flaskOutline,
  happyOutline,
  headsetOutline,
  scanOutline,
  schoolOutline,
  settingsOutline,
} from 'ionicons/icons';
import { Avatar } from '../../components/rows/avatar.component';
import { UtilService } from '../../core/dialogs/util.service';
import { NavService } from '../../core/navigation/nav.service';
import { ProfileService } from '../../core/profile.service';
import { ScanService } from '../../core/scan/scan.service';
import { SettingService } from '../../core/setting.service';
import { NAMELESS } from '../../core/texts/texts';

// Runs once when the module loads, before the template looks the icons up by name, such as
// 'scan-outline'.
addIcons({
  downloadOutline,
  flaskOutline,
  happyOutline,
  headsetOutline,
  scanOutline,
  schoolOutline,
  settingsOutline,
});

@Component({
  selector: 'app-user-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Avatar, IonContent, IonIcon],
  templateUrl: './user.page.html',
  styleUrl: './user.page.css',
})
export class UserPage {
  protected readonly nav = inject(NavService);
  protected readonly profile = inject(ProfileService);
  protected readonly scan = inject(ScanService);
  private readonly util = inject(UtilService);
  protected readonly isProdution = inject(SettingService).isProdution;

  /**
   * `||` also skips empty strings, which `??` would keep: an empty `nickName` with the `realName`
   * 'A' gives 'A'. Without a user the result is `NAMELESS`.
   */
  protected readonly username = computed(() => {
    const user = this.profile.user();
    return user?.nickName || user?.realName || user?.name || NAMELESS;
  });

  /**
   * Reads the user at the moment of the call, so it works as soon as a profile is loaded.
   */
  protected beforePush(page: 'PersonalInfoPage' | 'AccountSchoolPage' | 'ChildrenPage'): void {
    if (this.profile.user()) void this.nav.push(page);
    else this.util.presentToast('用户还没有注册，请先注册');
  }
}
