import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { alertCircleOutline, micOutline } from 'ionicons/icons';
import { PageHeader } from '../../components/page/page-header.component';
import { ClipboardService } from '../../core/dialogs/clipboard.service';
import { UtilService } from '../../core/dialogs/util.service';
import { NavService } from '../../core/navigation/nav.service';
import { ProfileService } from '../../core/profile.service';

addIcons({ alertCircleOutline, micOutline });

/** Links to features that are on trial, for testers. */
@Component({
  selector: 'app-laboratory-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, IonIcon, PageHeader],
  template: `
    <ion-header heading="实验室" />
    <ion-content>
      <div class="card">
        <button class="row opens" (click)="nav.push('SocketPage')">
          <ion-icon name="alert-circle-outline" aria-hidden="true" />一键报警
        </button>
        <button class="row opens" (click)="nav.push('BroadcastLivePage')">
          <ion-icon name="mic-outline" aria-hidden="true" />广播喊话
        </button>
      </div>
      <div class="card">
        <button class="row copy" (click)="copyDeviceId()">复制设备id</button>
      </div>
    </ion-content>
  `,
  styles: `
    ion-icon {
      color: var(--blue);
      font-size: 24px;
    }
    .copy {
      justify-content: center;
    }
  `,
})
export class LaboratoryPage {
  private readonly clipboard = inject(ClipboardService);
  private readonly profile = inject(ProfileService);
  private readonly util = inject(UtilService);
  protected readonly nav = inject(NavService);

  /** Copies the id under which this phone gets push messages. */
  protected copyDeviceId(): void {
    const id = this.profile.pushToken();
    if (id) void this.clipboard.copyToClipboard(id);
    else this.util.presentToast('获取设备id失败');
  }
}
