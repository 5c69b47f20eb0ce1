import { ChangeDetectionStrategy, Component, computed, effect, inject, signal, untracked } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { SchoolHead } from '../../components/school-head.component';
import { AccountService } from '../../core/account.service';
import { ApiService } from '../../core/api.service';
import { HttpService } from '../../core/http.service';
import { NavService, Page } from '../../core/nav.service';
import { ProfileService } from '../../core/profile.service';
import { createRecentlyApp, createRecentlyList, type RoleApp, type RoleAppCategory } from '../../core/role-apps';
import { pathSegment, webUrl } from '../../core/texts';
import { UtilService } from '../../core/util.service';

/** Apps of the platform's catalogue that this app doesn't serve. */
const HIDDEN = [
  'person_lbs',
  'face_attendance',
  'teskar_att',
  'paymentService',
  'edoc',
  'foodAccess',
  'evaluation',
  'app_attendance',
];
const NOT_THERE = '抱歉：该应用暂时维护中';

/** The launcher: what the platform grants to the current relation, by category. */
@Component({
  selector: 'app-apps-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, SchoolHead],
  templateUrl: './apps.page.html',
  styleUrl: './apps.page.css',
})
export class AppsPage {
  private readonly api = inject(ApiService);
  private readonly http = inject(HttpService);
  private readonly nav = inject(NavService);
  private readonly util = inject(UtilService);
  private readonly account = inject(AccountService);
  private readonly profile = inject(ProfileService);

  /** Nothing until the apps of the current relation have arrived. */
  protected readonly appList = signal<RoleAppCategory[] | undefined>(undefined);
  protected readonly message = signal('');
  private readonly classSelected = signal('');
  protected readonly selected = computed(
    () => this.appList()?.find(({ id }) => id === this.classSelected()) ?? this.appList()?.[0],
  );
  private relationId?: string;

  constructor() {
    const page = inject(Page);
    effect(() => {
      const id = this.profile.currentRet()?.id;
      if (page.shown()) untracked(() => this.enter(id));
    });
  }

  /** Another relation, or a switch of school since the last time, means other apps and other rights. */
  private enter(id?: string): void {
    const switched = localStorage.getItem('changeSchool');
    localStorage.removeItem('changeSchool');
    if (id === this.relationId && !switched) return;
    if (id !== this.relationId) this.appList.set(undefined);
    this.relationId = id;
    void this.setRelation();
  }

  protected async setRelation(): Promise<void> {
    const id = this.relationId;
    if (!id) return;
    void this.account.registerPermission();
    this.message.set('');
    const reply = await this.api.platform<RoleAppCategory[]>(`/v1/application/getRoleAppTree/${pathSegment(id)}`);
    if (id !== this.relationId) return;
    if (reply.ok) {
      this.appList.set(filterTreeApps(reply.data ?? []));
      this.classSelected.set('');
    } else this.message.set(reply.message);
  }

  protected changeClass(category: RoleAppCategory): void {
    this.classSelected.set(category.id);
  }

  protected async goToApp(app: RoleApp): Promise<void> {
    const { name, frontUrl, permission } = app;
    if (frontUrl.startsWith('app:')) {
      const [packageName, url] = frontUrl.slice(4).split(',');
      await this.util.openApp({ name, url, package: packageName });
    } else if (webUrl(frontUrl)?.hostname.includes('.')) {
      await this.nav.push('BrowserPage', { browser: { title: name, link: this.http.appendVelmarToken(frontUrl) } });
    } else if (await this.nav.pushNamed(frontUrl, { permission })) {
      createRecentlyList(createRecentlyApp(app, this.profile.currentRet()?.domainUserId));
    } else this.util.presentToast(NOT_THERE);
  }

  protected showNoPicture({ target }: Event): void {
    (target as HTMLImageElement).src = 'assets/imgs/nullpic.svg';
  }
}

function filterTreeApps(categories: RoleAppCategory[]): RoleAppCategory[] {
  for (const { children = [] } of categories) {
    for (const group of children) group.apps = group.apps?.filter(({ bundleId }) => !HIDDEN.includes(bundleId));
  }
  return categories;
}
