/*
 * Shows the support contacts from the settings and lets the user call a number. A call takes two
 * steps: a dialog repeats the number as displayed, and only a confirmed one goes to the phone
 * service, reduced to its digits.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { callOutline, headsetOutline, mailOutline, timeOutline } from 'ionicons/icons';
import { PageHeader } from '../../components/page/page-header.component';
import { PhoneCallService } from '../../core/dialogs/phone-call.service';
import { UtilService } from '../../core/dialogs/util.service';
import { SettingService } from '../../core/setting.service';

// Registered at module level, once for all instances of the page, so that the template can name
// the icons by string.
addIcons({ callOutline, headsetOutline, mailOutline, timeOutline });

@Component({
  selector: 'app-customer-service-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, IonFooter, IonIcon, PageHeader],
  templateUrl: './customer-service.page.html',
  styles: `
    .picture {
      display: grid;
      place-items: center;
      height: 160px;
      background: var(--blue-soft);
      color: var(--blue);
      font-size: 72px;
    }
    .row {
      gap: 8px;
    }
    .row > ion-icon {
      color: var(--blue);
      font-size: 22px;
    }
    ion-footer {
      padding: 16px 16px calc(16px + env(safe-area-inset-bottom));
      text-align: center;
    }
  `,
})
export class CustomerServicePage {
  private readonly util = inject(UtilService);
  private readonly calls = inject(PhoneCallService);
  /**
   * Takes `support` once, when the page is created. The template reads the contact details from
   * it.
   */
  protected readonly support = inject(SettingService).support;

  /**
   * Asks first, because a tap on a number is easily made by accident. Without a confirmation
   * nothing is dialled. A number shown as 400-123-4567 is confirmed in that form and dialled as
   * 4001234567.
   */
  protected async callPhone(phone: string): Promise<void> {
    const sure = await this.util.ask({ header: '确认拨打电话', subHeader: phone, cancel: '取消' });
    // The displayed number contains separators.
    if (sure) await this.calls.dial(phone.replace(/\D/g, ''));
  }
}
