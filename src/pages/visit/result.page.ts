/*
 * Shows how a change to a visit ended: an icon, one sentence and, for some outcomes, buttons that
 * lead on. `outcome` steers the whole template, from the icon and its colour to the choice of
 * footer. After a booking the user can close the page with `true` or go on to the order's details,
 * the latter only if `accData` has an id. A cancelled visit offers the form again, and a deleted
 * one has no footer.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { checkmarkCircle, closeCircle } from 'ionicons/icons';
import { PageHeader } from '../../components/page/page-header.component';
import { preloadPages } from '../../core/navigation/load-ahead';
import { NavService } from '../../core/navigation/nav.service';
import { Page } from '../../core/navigation/page';
import { backToList } from './back-to-list';
import type { VisitOrder } from './visit.service';

addIcons({ checkmarkCircle, closeCircle });

/**
 * The keys do double duty: they are the values that `outcome` accepts, and the template sets them
 * as the icon's class, where `booked` turns it green.
 */
const OUTCOMES = { booked: '您已预约成功', cancelled: '您的预约已取消', deleted: '您的预约已删除' };

/** Confirms that a visit was booked, cancelled or deleted. Returns true if the user wants to book another one. */
@Component({
  selector: 'app-visit-result-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonFooter, IonIcon, PageHeader],
  template: `
    <ion-header heading="我的预约" />
    <main>
      <ion-icon
        [name]="outcome() === 'booked' ? 'checkmark-circle' : 'close-circle'"
        [class]="outcome()"
        aria-hidden="true"
      />
      <h2 role="status">{{ outcomes[outcome()] }}</h2>
    </main>
    @if (outcome() === 'booked') {
      <ion-footer class="actions">
        <button class="second" (click)="page.close(true)">继续预约</button>
        @if (accData()?.id; as id) {
          <button class="main" (click)="nav.replace('AccessManagementDetailPage', { id })">查看预约详情</button>
        }
      </ion-footer>
    } @else if (outcome() === 'cancelled') {
      <ion-footer class="actions">
        <button class="main" (click)="nav.replace('AccessManagementAddPage')">重新预约</button>
      </ion-footer>
    }
  `,
  styles: `
    main {
      flex: 1;
      display: grid;
      align-content: center;
      justify-items: center;
      gap: var(--gap);
    }
    ion-icon {
      font-size: 88px;
      color: var(--text-soft);
    }
    .booked {
      color: var(--green);
    }
  `,
})
export class VisitResultPage {
  readonly page = inject<Page<true>>(Page);
  readonly outcome = input<keyof typeof OUTCOMES>('booked');
  /** The booked order. */
  readonly accData = input<VisitOrder>();

  protected readonly nav = inject(NavService);
  protected readonly outcomes = OUTCOMES;

  constructor() {
    backToList(() => 'AccessManagementPage');
    // Passed as a function because inputs aren't bound yet in the constructor: read there
    // directly, `outcome()` would still be its default 'booked', even for a cancelled visit.
    preloadPages(() => [this.outcome() === 'booked' ? 'AccessManagementDetailPage' : 'AccessManagementAddPage']);
  }
}
