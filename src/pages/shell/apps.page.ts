/*
 * Loads the apps of the current relation as a tree of categories, groups and apps, and opens the
 * one that the user taps. `appList` depends on the relation's id, `categories` adds a label to
 * each category, and `selected` starts with the first of them. `goToApp` decides by the form of
 * `frontUrl` whether to open an app on the phone, a web page or a page of this program.
 */
import { ChangeDetectionStrategy, Component, computed, inject, linkedSignal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { AppGrid } from '../../components/lists/app-grid.component';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { loaded } from '../../components/page/loaded';
import { SchoolHead } from '../../components/page/school-head.component';
import { Tabs } from '../../components/page/tabs.component';
import { UtilService } from '../../core/dialogs/util.service';
import {
  createRecentlyApp,
  createRecentlyList,
  type RoleApp,
  type RoleAppCategory,
} from '../../core/features/role-apps';
import { preloadPages } from '../../core/navigation/load-ahead';
import { NavService } from '../../core/navigation/nav.service';
import { ProfileService } from '../../core/profile.service';
import { ApiService, listOf, type Reply } from '../../core/requests/api.service';
import { HttpService } from '../../core/requests/http.service';
import { pathSegment, webUrl } from '../../core/texts/texts';

/** Listed by the platform, but not supported here. */
const HIDDEN_APPS = [
  'person_lbs',
  'face_attendance',
  'teskar_att',
  'paymentService',
  'edoc',
  'foodAccess',
  'evaluation',
  'app_attendance',
];
const NOT_AVAILABLE = '抱歉：该应用暂时维护中';

@Component({
  selector: 'app-apps-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AppGrid, IonContent, LoadStateComponent, SchoolHead, Tabs],
  templateUrl: './apps.page.html',
  styleUrl: './apps.page.css',
})
export class AppsPage {
  private readonly api = inject(ApiService);
  private readonly http = inject(HttpService);
  private readonly nav = inject(NavService);
  private readonly util = inject(UtilService);
  private readonly profile = inject(ProfileService);

  protected readonly appList = loaded(
    () => this.profile.currentRet()?.id,
    (id) => this.loadApps(id),
  );
  protected readonly categories = computed(() =>
    (this.appList.data() ?? []).map((category) => ({ ...category, label: category.name || '默认分类' })),
  );
  /**
   * Returns to the first category whenever the categories are computed anew, and is undefined if
   * there are none.
   */
  protected readonly selected = linkedSignal(() => this.categories()[0]);

  constructor() {
    // Offers only the apps of the selected category for preloading. The empty defaults cover
    // categories without groups and groups without apps.
    preloadPages(() =>
      (this.selected()?.children ?? []).flatMap(({ apps = [] }) => apps.map(({ frontUrl }) => frontUrl)),
    );
  }

  private async loadApps(relationId?: string): Promise<Reply<RoleAppCategory[]>> {
    // Having no relation is a normal state: it gives an empty list instead of an error, and no
    // request is sent.
    if (!relationId) return { ok: true, data: [] };
    const path = `/v1/application/getRoleAppTree/${pathSegment(relationId)}`;
    const reply = await listOf<RoleAppCategory>(this.api.platform(path));
    return reply.ok ? { ok: true, data: filterTreeApps(reply.data) } : reply;
  }

  protected async goToApp(app: RoleApp): Promise<void> {
    const { name, permission } = app;
    const frontUrl = app.frontUrl ?? '';
    if (frontUrl.startsWith('app:')) {
      // Cuts off the 4 characters of "app:" and splits the rest: "app:one,two" gives the package
      // "one" and the url "two". Without a comma, `url` is undefined.
      const [packageName, url] = frontUrl.slice(4).split(',');
      await this.util.openApp({ name, url, package: packageName });
    } else if (webUrl(frontUrl)?.hostname.includes('.')) {
      // A host name without a dot doesn't count as a web page, so such a value is tried as a page
      // name in the next branch.
      await this.nav.push('BrowserPage', { browser: { title: name, link: this.http.appendVelmarToken(frontUrl) } });
    } else if (await this.nav.pushNamed(frontUrl, { permission })) {
      // Runs only after a page of this program has opened; the two branches above leave the list
      // of recent apps alone.
      createRecentlyList(createRecentlyApp(app, this.profile.currentRet()?.domainUserId));
    } else this.util.presentToast(NOT_AVAILABLE);
  }
}

/**
 * Changes the groups in place and returns the same array, so the unfiltered tree is gone
 * afterwards. A group stays in the tree even if it loses all its apps.
 */
function filterTreeApps(categories: RoleAppCategory[]): RoleAppCategory[] {
  for (const { children = [] } of categories) {
    for (const group of children) group.apps = group.apps?.filter(({ bundleId }) => !HIDDEN_APPS.includes(bundleId));
  }
  return categories;
}
