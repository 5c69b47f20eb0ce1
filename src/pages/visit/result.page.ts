import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { checkmarkCircle, closeCircle } from 'ionicons/icons';
import { PageHeader } from '../../components/page-header.component';
import { leadsTo } from '../../core/load-ahead';
import { NavService } from '../../core/nav.service';
import { Page } from '../../core/page';
import { VIEWS } from './views';
import type { VisitOrder } from './visit.service';
import { wayBack } from './way-back';

addIcons({ checkmarkCircle, closeCircle });

const OUTCOMES = { booked: '您已预约成功', cancelled: '您的预约已取消', deleted: '您的预约已删除' };

/** What has become of a booking. It gives true to the form below when the user goes on there with another one. */
@Component({
  selector: 'app-visit-result-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon, PageHeader],
  template: `
    <ion-header heading="我的预约" />
    <main>
      <ion-icon
        [name]="outcome() === 'booked' ? 'checkmark-circle' : 'close-circle'"
        [class]="outcome()"
        aria-hidden="true"
      />
      <h2 role="status">{{ outcomes[outcome()] }}</h2>
      @if (outcome() === 'booked') {
        @if (accData()?.id; as id) {
          <button class="main" (click)="nav.replace('AccessManagementDetailPage', { id })">查看预约详情</button>
        }
        <button class="second" (click)="page.close(true)">继续预约</button>
      } @else if (outcome() === 'cancelled') {
        <button class="main" (click)="book()">重新预约</button>
      }
    </main>
  `,
  styles: `
    main {
      display: grid;
      gap: var(--gap);
      padding: 64px var(--edge);
      text-align: center;
    }
    ion-icon {
      justify-self: center;
      font-size: 88px;
      color: var(--text-soft);
    }
    .booked {
      color: var(--green);
    }
    h2 {
      margin-bottom: 32px;
    }
  `,
})
export class VisitResultPage {
  readonly page = inject<Page<true>>(Page);
  readonly outcome = input<keyof typeof OUTCOMES>('booked');
  /** The new order. */
  readonly accData = input<VisitOrder>();

  protected readonly nav = inject(NavService);
  protected readonly outcomes = OUTCOMES;

  constructor() {
    wayBack(() => VIEWS.visitor);
    leadsTo(() => [this.outcome() === 'booked' ? 'AccessManagementDetailPage' : 'AccessManagementAddPage']);
  }

  protected book(): void {
    void this.nav.pushNamed('AccessManagementAddPage');
  }
}
