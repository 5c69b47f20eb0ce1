import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { NamePicker } from '../../components/pickers/name-picker.component';
import { UtilService } from '../../core/dialogs/util.service';
import { FEATURES, featureOf } from '../../core/features/features';
import type { RoleApp } from '../../core/features/role-apps';
import { NavService } from '../../core/navigation/nav.service';
import { Page } from '../../core/navigation/page';
import { ProfileService } from '../../core/profile.service';
import { ApiService, listOf } from '../../core/requests/api.service';
import { pathSegment } from '../../core/texts/texts';

const LIST_PAGES: readonly unknown[] = Object.values(FEATURES).flatMap(({ report, list, todo }) =>
  report ? [list, todo] : [],
);

/** Lets the user switch to the report form of another app. */
@Component({
  selector: 'app-app-select-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, NamePicker, PageHeader],
  template: `
    <ion-header heading="应用类型" />
    <ion-content><app-name-picker [items]="apps" [searchable]="false" (picked)="navToReport($event)" /></ion-content>
  `,
})
export class AppSelectPage {
  readonly area = input<object>();

  private readonly api = inject(ApiService);
  private readonly nav = inject(NavService);
  private readonly page = inject(Page);
  private readonly profile = inject(ProfileService);
  private readonly util = inject(UtilService);

  protected readonly apps = loaded(
    () => this.profile.currentRet()?.id ?? '',
    async (relation) => {
      const reply = await listOf<RoleApp>(this.api.platform(`/v1/application/getRoleApp/${pathSegment(relation)}`));
      if (!reply.ok) return reply;
      return { ok: true, data: reply.data.filter(({ bundleId }) => featureOf(bundleId)?.report) };
    },
  );

  /** Opens the new form above the new app's list, or above the tabs if the user didn't come from a list. */
  protected async navToReport({ bundleId }: RoleApp): Promise<void> {
    if (this.page.leaving()) return;
    const { report = '', list = '' } = featureOf(bundleId) ?? {};
    const oldPages = this.nav.pages().slice(1);
    this.page.leaving.set(true);
    if (!(await this.nav.pushNamed(report, { area: this.area() }))) this.util.presentToast('暂无该应用');
    // If the form didn't open, the user can tap again.
    if (this.page.shown()) return this.page.leaving.set(false);
    const fromList = oldPages.some(({ name }) => LIST_PAGES.includes(name));
    // Inserts the list before removing the old pages, because the user may go back immediately.
    if (fromList) await this.nav.insertNamed(list);
    // The last three pages are the old list, the old form and this page.
    for (const page of fromList ? oldPages.slice(-3) : oldPages) await this.nav.remove(page);
  }
}
