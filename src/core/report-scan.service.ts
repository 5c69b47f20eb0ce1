import { Injectable, inject } from '@angular/core';
import { AccountService } from './account.service';
import { ApiService } from './api.service';
import { EquipmentService, type PickedDevice } from './equipment.service';
import { NavService } from './nav.service';
import { ProfileService } from './profile.service';
import type { QrcodeInfo } from './qrcode.service';
import type { SchoolArea } from './school-area';
import { pathSegment } from './texts';
import { UtilService } from './util.service';

const UNKNOWN = '不支持扫此类型二维码';
const UNREADABLE = '二维码解析失败';

/** What a report will be about. */
type Scanned = { area: SchoolArea } | { equipment: PickedDevice };

/** The scan button of a list of reports: from a code on the spot to what a new report there is about. */
@Injectable({ providedIn: 'root' })
export class ReportScanService {
  private readonly account = inject(AccountService);
  private readonly api = inject(ApiService);
  private readonly equipment = inject(EquipmentService);
  private readonly nav = inject(NavService);
  private readonly profile = inject(ProfileService);
  private readonly util = inject(UtilService);

  /**
   * An area that takes reports of the kind, or a device where these are reported too; the code's school has become
   * the current one. Nothing when that is not what was scanned, which the user has been told then.
   */
  async scan(kind: string, devices = false): Promise<Scanned | undefined> {
    const url = await this.nav.modal('ScanPage');
    if (!url) return undefined;
    const uncover = this.util.presentLoading();
    const scanned = await this.resolve(url, kind, devices);
    uncover();
    return scanned;
  }

  private async resolve(url: string, kind: string, devices: boolean): Promise<Scanned | undefined> {
    const code = await this.api.platform<QrcodeInfo | null>('/v1/profile/qrscan', { url });
    if (!code.ok) return this.refuse(code.refused ? UNKNOWN : code.message);
    const { scene, domain, params } = code.data ?? {};
    if (!domain || !params?.id || !(scene === 'area' || (devices && scene === 'equipment'))) {
      return this.refuse(`${UNKNOWN}，再试试吧`);
    }
    if (!(await this.account.belongsTo(domain))) return this.refuse(UNKNOWN);
    await this.profile.changeDomain(domain);
    return scene === 'area' ? this.area(params.id, kind) : this.device(params.id);
  }

  private async area(id: string, kind: string): Promise<Scanned | undefined> {
    const url = `/v1/area/${pathSegment(id)}/readByIdentity`;
    const reply = await this.api.module<SchoolArea | null>('danger_url', url);
    if (!reply.ok) return this.failed(reply);
    const area = reply.data;
    if (!area) return this.refuse(UNREADABLE);
    return this.beforeReport(area, kind) ? { area } : undefined;
  }

  /** Whether an area takes reports of that kind; the user is told when it doesn't. */
  private beforeReport({ enabled, codeSupport }: SchoolArea, kind: string): boolean {
    if (enabled && codeSupport?.includes(kind)) return true;
    this.refuse(enabled ? '该区域暂不支持此应用扫码上报' : '该区域已被禁用');
    return false;
  }

  private async device(identity: string): Promise<Scanned | undefined> {
    const reply = await this.equipment.unit(identity);
    if (!reply.ok) return this.failed(reply);
    const unit = reply.data;
    if (!unit) return this.refuse(UNREADABLE);
    if (unit.state === 'SCRAPPED') return this.refuse('当前设备已报废，无法报修');
    if (unit.state === 'REPAIRING') return this.refuse('设备已上报故障');
    return { equipment: { ...unit, name: unit.device?.name ?? '' } };
  }

  private refuse(reason: string): undefined {
    this.util.presentAlert(reason);
  }

  private failed({ status, message }: { status: number; message: string }): undefined {
    this.util.presentToast(status === 1005 ? '抱歉，你没有此区域上报权限' : message);
  }
}
