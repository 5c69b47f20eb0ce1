/*
 * Provides the settings page with the app version, an update check, a list of links and the
 * logout. The version arrives asynchronously and is empty until then. Logout asks first and leaves
 * the rest to `HttpService`.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { keyOutline, lockClosedOutline } from 'ionicons/icons';
import { PageHeader } from '../../components/page/page-header.component';
import { UpgradeService } from '../../core/account/upgrade.service';
import { PermissionService } from '../../core/dialogs/permission.service';
import { UtilService } from '../../core/dialogs/util.service';
import { NavService } from '../../core/navigation/nav.service';
import { ProfileService } from '../../core/profile.service';
import { action } from '../../core/requests/action';
import { HttpService } from '../../core/requests/http.service';
import { SettingService } from '../../core/setting.service';

addIcons({ keyOutline, lockClosedOutline });

/**
 * Matches anywhere in a key, not just at its start, so `a-vlm-b` is left out as well.
 */
const NOT_IN_SETTINGS = /introduction|vlm-/;

@Component({
  selector: 'app-setting-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, IonIcon, PageHeader],
  templateUrl: './setting.page.html',
  styles: `
    .row > ion-icon {
      color: var(--blue);
      font-size: 20px;
    }
    .leave {
      justify-content: center;
      color: var(--red);
    }
  `,
})
export class SettingPage {
  protected readonly nav = inject(NavService);
  protected readonly permission = inject(PermissionService);
  private readonly upgrade = inject(UpgradeService);
  private readonly util = inject(UtilService);
  private readonly http = inject(HttpService);
  private readonly setting = inject(SettingService);

  protected readonly isProdution = this.setting.isProdution;
  protected readonly version = signal('');
  /**
   * Taken once on creation; it doesn't follow later changes of the profile.
   */
  protected readonly phone = inject(ProfileService).user()?.phone;
  /**
   * Tests the keys but keeps only the values: `{ help: x, introduction: y }` gives `[x]`.
   */
  protected readonly browserList = computed(() =>
    Object.entries(this.setting.resApi())
      .filter(([key]) => !NOT_IN_SETTINGS.test(key))
      .map(([, link]) => link),
  );

  /**
   * The result is dropped, so `action` receives no reply to report on.
   */
  protected readonly checkUpdate = action(() => this.upgrade.checkUpgrade(true).then(() => undefined), {
    cover: '检查中',
  });

  constructor() {
    // A signal's `set` needs no `this`, so it can be passed as it is. The second handler shows
    // 1.0.0 if the version can't be read, and keeps the rejection from going unhandled.
    this.upgrade.getCurrentVersion().then(this.version.set, () => this.version.set('1.0.0'));
  }

  protected async logout(): Promise<void> {
    // Without a confirming answer nothing happens, and the user stays signed in.
    if (await this.util.ask({ message: '确认退出？', cancel: '取消', ok: '退出' })) this.http.setLogout();
  }
}
