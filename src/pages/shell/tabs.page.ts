import { NgComponentOutlet } from '@angular/common';
import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  Injector,
  computed,
  effect,
  inject,
  signal,
  untracked,
  type DestroyableInjector,
} from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import {
  apps,
  appsOutline,
  checkbox,
  checkboxOutline,
  people,
  peopleOutline,
  person,
  personOutline,
} from 'ionicons/icons';
import { AccountService } from '../../core/account/account.service';
import { FEATURES, featureOf } from '../../core/features/features';
import { TodoCount } from '../../core/features/todo-count';
import { preloadPages } from '../../core/navigation/load-ahead';
import { NavService } from '../../core/navigation/nav.service';
import { Page } from '../../core/navigation/page';
import { ProfileService, type Relation } from '../../core/profile.service';

addIcons({ apps, appsOutline, checkbox, checkboxOutline, people, peopleOutline, person, personOutline });

interface Tab {
  title: string;
  icon: string;
  name: 'MessagePage' | 'AppsPage' | 'ContactsPage' | 'UserPage';
}

interface OpenTab {
  page: Page;
  injector: DestroyableInjector;
}

const TABS: Tab[] = [
  { title: '待办', icon: 'checkbox', name: 'MessagePage' },
  { title: '应用', icon: 'apps', name: 'AppsPage' },
  { title: '校警联动', icon: 'people', name: 'ContactsPage' },
  { title: '我的', icon: 'person', name: 'UserPage' },
];

/** The start page of signed-in users. Each tab's page is created on first use, and then kept. */
@Component({
  selector: 'app-tabs-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon, NgComponentOutlet],
  templateUrl: './tabs.page.html',
  styleUrl: './tabs.page.css',
})
export class TabsPage {
  private readonly account = inject(AccountService);
  private readonly nav = inject(NavService);
  private readonly profile = inject(ProfileService);
  private readonly injector = inject(Injector);
  private readonly todoCount = inject(TodoCount);

  protected readonly tabs = TABS;
  protected readonly selected = signal(0);
  protected readonly openTabs = signal<(OpenTab | undefined)[]>([]);
  protected readonly num = computed(() => (this.todoCount.total() > 99 ? '99+' : this.todoCount.total() || ''));

  /** The selected relation at the last request for permissions. Undefined if the request failed. */
  private permissionsOf?: Relation | null;

  constructor() {
    effect(() => {
      if (this.nav.front()?.layer !== 'tab') return;
      const relation = this.profile.currentRet();
      untracked(() => void this.loadPermissions(relation));
    });
    effect(() => {
      if (!this.nav.tab()?.shown() || this.profile.currentRet()) return;
      const [only, ...others] = this.profile.relationArr();
      if (only && !others.length) this.profile.setCurrentRet(only);
    });
    inject(DestroyRef).onDestroy(() => {
      this.nav.tab.set(undefined);
      this.openTabs().forEach((tab) => tab?.injector.destroy());
    });
    void this.select(0);
    preloadPages(() => {
      // Pages with open to-dos come first, so this waits for the counts.
      if (this.todoCount.loading()) return [];
      const features = this.todoCount.todoAppList().map(({ bundleId, info }) => ({ info, ...featureOf(bundleId) }));
      return [
        ...features.map(({ info, todo }) => (info?.totalNum || info?.quickNum ? todo : undefined)),
        ...features.flatMap(({ report, list }) => [report, list]),
        ...TABS.map(({ name }) => name),
      ];
    });
    // While a list is in front, preloads the pages for a record and a new report.
    preloadPages(() => {
      const front = this.nav.front()?.name;
      const feature = Object.values(FEATURES).find(
        ({ list, todo }) => front && [list, todo].some((name) => name === front),
      );
      return feature ? [feature.detail?.('')[0], feature.report] : [];
    });
  }

  protected async select(index: number): Promise<void> {
    this.selected.set(index);
    if (!this.openTabs()[index]) {
      const opened = await this.createTab(TABS[index]!.name);
      this.openTabs.update((open) => Object.assign([...open], { [index]: opened }));
    }
    this.nav.tab.set(this.openTabs()[this.selected()]?.page);
  }

  /**
   * Loads the permissions when the tabs open, and again after another relation is selected. Without permissions, users
   * can't report anything, so after a failure, the next return to a tab tries again.
   */
  private async loadPermissions(relation: Relation | null): Promise<void> {
    if (relation === this.permissionsOf) return;
    this.permissionsOf = relation;
    if (!(await this.account.registerPermission())) this.permissionsOf = undefined;
  }

  private async createTab(name: Tab['name']): Promise<OpenTab | undefined> {
    const page = await this.nav.tabPage(name);
    if (!page) return undefined;
    const providers = [{ provide: Page, useValue: page }];
    return { page, injector: Injector.create({ providers, parent: this.injector }) };
  }
}
