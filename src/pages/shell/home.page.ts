/*
 * Scans a code, has the platform interpret it and, if it is meant for binding, opens the bind page
 * with the platform's answer. `scanQR` handles the whole path; each other outcome ends with an
 * alert or silently.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { PageHeader } from '../../components/page/page-header.component';
import { ScanButton } from '../../components/page/scan-button.component';
import { UtilService } from '../../core/dialogs/util.service';
import { NavService } from '../../core/navigation/nav.service';
import { ApiService } from '../../core/requests/api.service';
import type { QrcodeInfo } from '../../core/scan/qrcode.service';

/** Scans a member's code to bind the member to the user's account. No page opens this one yet. */
@Component({
  selector: 'app-home-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, PageHeader, ScanButton],
  template: `
    <ion-header heading="首页">
      <app-scan-button label="扫一扫" (scan)="scanQR()" />
    </ion-header>
    <ion-content><img src="assets/imgs/home.svg" alt="" /></ion-content>
  `,
})
export class HomePage {
  private readonly api = inject(ApiService);
  private readonly nav = inject(NavService);
  private readonly util = inject(UtilService);

  protected async scanQR(): Promise<void> {
    const url = await this.nav.modal('ScanPage');
    if (!url) return;
    // Covers the page only after a scan, so leaving the scanner without a code shows no loading
    // state.
    const uncover = this.util.presentLoading();
    const reply = await this.api.platform<QrcodeInfo>('/profile-app/v1/profile/qrscan', { url });
    // Takes the cover away before any alert or page appears. A false result ends the scan without
    // either.
    if (!uncover()) return;
    // A refusal by the platform gets a fixed text about the code type; other failures show the
    // reply's own message.
    if (!reply.ok) this.util.presentAlert(reply.refused ? '不支持扫此类型二维码' : reply.message);
    else if (reply.data?.scene !== 'bind') this.util.presentAlert('不支持扫此类型二维码，再试试吧');
    else await this.nav.pushNamed('RelationBindPage', { data: reply.data });
  }
}
