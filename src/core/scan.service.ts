import { Injectable, inject } from '@angular/core';
import { featureOf } from './features';
import { NavService } from './nav.service';
import { ProfileService } from './profile.service';
import { QrcodeService, type SchoolArea } from './qrcode.service';
import { UtilService } from './util.service';

/** The scan button of the tabs: from a code on a wall or a device to the page that it calls for. */
@Injectable({ providedIn: 'root' })
export class ScanService {
  private readonly nav = inject(NavService);
  private readonly profile = inject(ProfileService);
  private readonly qrcode = inject(QrcodeService);
  private readonly util = inject(UtilService);

  async scanQR(): Promise<void> {
    await this.afterScan(await this.nav.modal('ScanPage'));
  }

  /** An area leads to its open records, or else to a report about it; a device leads to its own page. */
  async afterScan(text?: string): Promise<void> {
    const result = text ? await this.qrcode.checkQrcode(text, true) : false;
    if (!result) return;
    if ('equipment' in result) await this.open('EquipmentDetailPage', { ...result });
    else if (result.list?.length) await this.open('UserTaskPage', { data: result });
    else await this.pushAddPage(result.area);
  }

  /** The first kind of report that the area accepts and the user may make. */
  async pushAddPage({ id, name, codeSupport = '' }: SchoolArea): Promise<void> {
    const kind = codeSupport
      .split(',')
      .map(featureOf)
      .find((feature) => feature?.create && this.profile.checkPermission(feature.create));
    if (kind?.report) await this.open(kind.report, { area: { id, name } });
    else await this.util.ask({ message: '该二维码未开放相关服务', ok: '确认' });
  }

  private async open(name: string, params: Record<string, unknown>): Promise<void> {
    if (!(await this.nav.pushNamed(name, params))) this.util.presentToast('抱歉：该应用暂时维护中');
  }
}
