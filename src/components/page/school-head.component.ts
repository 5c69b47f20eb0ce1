import { ChangeDetectionStrategy, Component, computed, effect, inject, input, untracked } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { scanOutline, swapHorizontalOutline } from 'ionicons/icons';
import { UtilService } from '../../core/dialogs/util.service';
import { NavService } from '../../core/navigation/nav.service';
import { ProfileService } from '../../core/profile.service';
import { ApiService, type Reply } from '../../core/requests/api.service';
import { ScanService } from '../../core/scan/scan.service';
import { MAP } from '../../core/texts/texts';

addIcons({ scanOutline, swapHorizontalOutline });

/**
 * The header of a tab: the selected school, the user and a scan button. A tap on the school lets the user select
 * another relation.
 */
@Component({
  selector: 'app-school-head',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon],
  template: `
    <div class="top">
      <div class="school">
        <h1>
          @if (canSwitch()) {
            <button (click)="openMenu()">
              <span class="cut">{{ school() }}</span>
              <ion-icon name="swap-horizontal-outline" aria-label="切换学校" />
            </button>
          } @else {
            <span class="cut">{{ school() }}</span>
          }
        </h1>
        <p class="soft small cut">{{ relation()?.name || profile.user()?.name }} {{ role() }}</p>
      </div>
      <button class="scan" (click)="scan.scanQR()"><ion-icon name="scan-outline" aria-hidden="true" />扫一扫</button>
    </div>
    <ng-content />
  `,
  styles: `
    :host {
      display: block;
      padding-top: env(safe-area-inset-top);
      border-bottom: 1px solid var(--line);
      background: var(--surface);
    }
    .top {
      display: flex;
      align-items: center;
      justify-content: space-between;
      gap: var(--gap);
      min-height: 64px;
      padding: 0 var(--edge);
    }
    .school {
      position: relative;
      min-width: 0;
      line-height: 1.35;
    }
    h1,
    .school button {
      display: flex;
      align-items: center;
      gap: 6px;
      min-width: 0;
      font-size: 20px;
    }
    .school button {
      min-height: 0;
      padding: 0;
    }
    /* Extends the button to the whole block. */
    .school button::after {
      content: '';
      position: absolute;
      inset: -8px;
    }
    .school ion-icon {
      flex: none;
      color: var(--blue);
    }
    .scan {
      display: flex;
      flex: none;
      align-items: center;
      gap: 6px;
      min-height: 44px;
      background: var(--blue);
      color: #fff;
      font-weight: 600;
    }
    .scan ion-icon {
      font-size: 20px;
    }
  `,
})
export class SchoolHead {
  /** Shown in place of the school's name if no school is selected. */
  readonly heading = input('校园Quillon');

  private readonly api = inject(ApiService);
  private readonly nav = inject(NavService);
  private readonly util = inject(UtilService);
  protected readonly profile = inject(ProfileService);
  protected readonly scan = inject(ScanService);

  protected readonly relation = this.profile.currentRet;
  protected readonly school = computed(() => this.relation()?.domainInfo.name || this.heading());
  /** The user's role; empty if it is the only one in this school. */
  protected readonly role = computed(() => {
    const { domain, userType = '' } = this.relation() ?? {};
    return this.profile.relationArr().filter((one) => one.domain === domain).length > 1 ? MAP[userType] : '';
  });
  protected readonly canSwitch = computed(() => this.profile.relationArr().length > 1);
  private identity?: Promise<Reply<string>>;

  constructor() {
    effect(() => {
      if (this.canSwitch()) untracked(() => void this.searchDomainUser());
    });
  }

  /**
   * Returns the kind of user, such as "Station". The constructor already sends the request, so that the menu opens
   * without waiting for the reply.
   */
  private async searchDomainUser(): Promise<Reply<string>> {
    this.identity ??= this.api.platform<string>('/v1/domainUser/identity');
    const reply = await this.identity;
    if (!reply.ok) this.identity = undefined;
    return reply;
  }

  /** Opens the list of the user's relations, or the list of schools for a station user. */
  protected async openMenu(): Promise<void> {
    const uncover = this.util.presentLoading();
    const identity = await this.searchDomainUser();
    if (!uncover()) return;
    if (identity.ok && identity.data === 'Station') await this.nav.push('SchoolSelectListPage');
    else await this.nav.modal('MessageRelationModalPage');
  }
}
