/*
 * Shows alarms as a paged list, one row for each alarm with the institution's name and the time.
 * `pagedList` receives the user's current relation and a callback that requests one page of alarms
 * from `MessageService`; the template passes the resulting list to `rowOf`, which renders the
 * rows.
 */
import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { alertCircle } from 'ionicons/icons';
import { ListContent } from '../../components/lists/list-content.component';
import { pagedList } from '../../components/lists/paged-list';
import { PageHeader } from '../../components/page/page-header.component';
import { ProfileService } from '../../core/profile.service';
import { RowOf } from '../../directives/row-of.directive';
import { MessageService } from './message.service';

// `ion-icon` finds an icon by its registered name, so this must run before the template asks for
// `alert-circle`.
addIcons({ alertCircle });

@Component({
  selector: 'app-alarm-notify-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DatePipe, IonIcon, ListContent, PageHeader, RowOf],
  template: `
    <ion-header heading="警情预警" />
    <ion-content list empty="没有数据" end="已加载全部内容" [rowHeight]="84">
      <ng-template [rowOf]="list" let-alarm>
        <div class="row">
          <ion-icon name="alert-circle" aria-hidden="true" />
          <div class="grow">
            <h3 class="cut">{{ alarm.domainInfo?.name || '未知机构' }}</h3>
            <p class="soft">报警时间：{{ alarm.alarmTime | date: 'yyyy/MM/dd HH:mm:ss' }}</p>
          </div>
        </div>
      </ng-template>
    </ion-content>
  `,
  styles: `
    .row {
      background: var(--surface);
    }
    ion-icon {
      flex: none;
      color: var(--red);
      font-size: 40px;
    }
  `,
})
export class AlarmNotifyPage {
  private readonly messages = inject(MessageService);
  /**
   * The callback ignores its first argument and passes on only the page number. It reads
   * `messages` when it is called, not while the fields are being initialized.
   */
  protected readonly list = pagedList(inject(ProfileService).currentRet, (_, page) => this.messages.alarms(page));
}
