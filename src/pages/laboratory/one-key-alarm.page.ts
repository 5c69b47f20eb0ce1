import { ChangeDetectionStrategy, Component, DestroyRef, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { flame, pulse, shield, thunderstorm } from 'ionicons/icons';
import { PageHeader } from '../../components/page/page-header.component';
import { UtilService } from '../../core/dialogs/util.service';
import { NavService } from '../../core/navigation/nav.service';
import { ProfileService } from '../../core/profile.service';
import { SocketService } from '../../core/requests/socket.service';

addIcons({ flame, pulse, shield, thunderstorm });

/** The server defines the type numbers. */
const ALARMS = [
  { type: 1, name: '火灾', figure: 'flame' },
  { type: 2, name: '反恐', figure: 'shield' },
  { type: 3, name: '台风', figure: 'thunderstorm' },
  { type: 4, name: '地震', figure: 'pulse' },
];
const OTHER = 5;

/** Page to raise an alarm for the whole school. */
@Component({
  selector: 'app-one-key-alarm-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, IonFooter, IonIcon, PageHeader],
  template: `
    <ion-header heading="一键报警" />
    <ion-content>
      @for (alarm of alarms; track alarm) {
        <button class="alarm {{ alarm.figure }}" (click)="raise(alarm.type)">
          <span class="grow">
            <strong>{{ alarm.name }}警报!</strong>
            点击发送{{ alarm.name }}预警信息
          </span>
          <ion-icon [name]="alarm.figure" aria-hidden="true" />
        </button>
      }
    </ion-content>
    <ion-footer class="actions">
      <button class="other danger" (click)="raise(other)">其他<br />报警</button>
    </ion-footer>
  `,
  styles: `
    .alarm {
      display: flex;
      align-items: center;
      width: calc(100% - 2 * var(--edge));
      min-height: 120px;
      margin: var(--gap) var(--edge);
      padding: var(--edge) 20px;
      color: #fff;
      text-align: start;
    }
    .flame {
      background: var(--red);
    }
    .shield {
      background: var(--text);
    }
    .thunderstorm {
      background: var(--blue);
    }
    .pulse {
      background: var(--orange);
    }
    strong {
      display: block;
      font-size: 26px;
    }
    ion-icon {
      font-size: 64px;
      opacity: 0.85;
    }
    .other {
      width: 80px;
      height: 80px;
      margin: auto;
      padding: 0;
      border-radius: 50%;
      font-size: var(--large);
      font-weight: 600;
      line-height: 1.2;
    }
  `,
})
export class OneKeyAlarmPage {
  private readonly socket = inject(SocketService);
  private readonly nav = inject(NavService);
  private readonly util = inject(UtilService);
  protected readonly alarms = ALARMS;
  protected readonly other = OTHER;

  constructor() {
    this.socket.connetct(inject(ProfileService).currentRet()?.domainUserId);
    inject(DestroyRef).onDestroy(() => this.socket.disconnet());
  }

  protected raise(type: number): void {
    if (this.socket.online()) void this.nav.modal('SocketMessagePage', { type }, { cssClass: 'sheet' });
    else this.util.presentToast('服务器连接中，请稍等');
  }
}
