/*
 * Lists the school's maintenance records a page at a time, with one tab for unreported and one for
 * reported records. The chosen tab and the read permission together are the input of the list's
 * loader, which asks LedgerService for the rows. Tapping a row opens that record, and users with
 * the report permission also get a button for a new one. The list loads again when a ledger has
 * been changed elsewhere in the app.
 */
import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { documentText } from 'ionicons/icons';
import { ListContent } from '../../components/lists/list-content.component';
import { pagedList } from '../../components/lists/paged-list';
import { PageHeader } from '../../components/page/page-header.component';
import { Tabs } from '../../components/page/tabs.component';
import { preloadPages } from '../../core/navigation/load-ahead';
import { NavService } from '../../core/navigation/nav.service';
import { ProfileService } from '../../core/profile.service';
import type { PagedRows, Reply, SearchFilter } from '../../core/requests/api.service';
import { whenChanged } from '../../core/requests/record-changes';
import { RowOf } from '../../directives/row-of.directive';
import { NamedPipe } from '../../pipes/named.pipe';
import { LedgerService, type Ledger } from './ledger.service';

addIcons({ documentText });

/**
 * The two filters are opposites, so a record moves from the first tab to the second once it is
 * reported. Comparing with "<>" rather than with "NEW" doesn't tie the first tab to one particular
 * state.
 */
const TABS: readonly { label: string; filter: SearchFilter }[] = [
  { label: '未填报', filter: { name: 'reportState', op: '<>', value: 'REPORTED' } },
  { label: '已填报', filter: { name: 'reportState', op: '=', value: 'REPORTED' } },
];

/** The school's maintenance records, one for each semester. */
@Component({
  selector: 'app-ledger-list-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DatePipe, IonFooter, IonIcon, ListContent, NamedPipe, PageHeader, RowOf, Tabs],
  template: `
    <ion-header heading="消毒维保上报">
      <app-tabs below [tabs]="tabs" [(chosen)]="tab" (reselected)="list.reload()" />
    </ion-header>
    <ion-content list empty="没有数据">
      <ng-template [rowOf]="list" let-ledger>
        <div class="card">
          <button class="row opens" (click)="open(ledger)">
            <ion-icon name="document-text" aria-hidden="true" />
            <span class="grow">
              <strong>{{ ledger.name | named }}</strong>
              @if (ledger.reportState !== 'NEW') {
                <span class="by soft small">
                  <span class="grow">{{ ledger.author?.name }}</span>
                  {{ ledger.updateTime | date: 'yyyy/MM/dd' }}
                </span>
              }
            </span>
          </button>
        </div>
      </ng-template>
    </ion-content>
    @if (mayReport()) {
      <ion-footer class="actions">
        <button class="main" (click)="add()">上报新记录</button>
      </ion-footer>
    }
  `,
  styles: `
    ion-icon {
      flex: none;
      color: var(--blue);
      font-size: 28px;
    }
    .by {
      display: flex;
      margin-top: 4px;
    }
  `,
})
export class LedgerListPage {
  private readonly ledgers = inject(LedgerService);
  private readonly nav = inject(NavService);
  private readonly profile = inject(ProfileService);

  protected readonly tabs = TABS;
  protected readonly tab = signal(TABS[0]!);
  private readonly mayRead = computed(() => this.profile.checkPermission('waterSecurityReport:read'));
  /**
   * Checked apart from the read permission: a user may be allowed to report without being able to
   * see the list.
   */
  protected readonly mayReport = computed(() => this.profile.checkPermission('waterSecurityReport:report'));
  /**
   * Without the read permission, the loader gives a successful reply without data, so the service
   * isn't asked and no error arises.
   */
  protected readonly list = pagedList(
    () => ({ ...this.tab(), allowed: this.mayRead() }),
    async ({ filter, allowed }, page): Promise<Reply<PagedRows<Ledger> | null>> =>
      allowed ? this.ledgers.list(filter, page) : { ok: true, data: null },
  );

  constructor() {
    preloadPages(() => ['WaterSafetyEditPage', 'WaterSafetyEquipPage']);
    // LedgerPage names the same key in the `changes` of its send action. If the two differed, the
    // list would keep its old rows after a save.
    whenChanged(
      () => 'security-ledger',
      () => void this.list.reload(),
    );
  }

  protected open({ id }: Ledger): void {
    void this.nav.push('WaterSafetyEditPage', { id });
  }

  protected add(): void {
    void this.nav.push('WaterSafetyAddPage');
  }
}
