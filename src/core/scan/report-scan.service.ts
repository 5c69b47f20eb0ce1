import { Injectable, inject } from '@angular/core';
import { NavService } from '../navigation/nav.service';
import { ApiService, reasonOf, type Reply } from '../requests/api.service';
import { EquipmentService, type PickedDevice } from '../school/equipment.service';
import type { SchoolArea } from '../school/school-area';
import { pathSegment } from '../texts/texts';
import { QrcodeService, UNSUPPORTED_CODE, refuse } from './qrcode.service';

type Scanned = { area: SchoolArea } | { equipment: PickedDevice };

/** Scans the code of the area or device that a new report is about. */
@Injectable({ providedIn: 'any' })
export class ReportScanService {
  private readonly api = inject(ApiService);
  private readonly codes = inject(QrcodeService);
  private readonly equipment = inject(EquipmentService);
  private readonly nav = inject(NavService);

  /**
   * Scans a code and selects its school. Returns the area if it accepts this `kind` of reports. Returns a device only
   * with `allowDevices`. If the code can't be used, tells the user and returns undefined.
   */
  async scan(kind: string, allowDevices = false): Promise<Scanned | undefined> {
    const text = await this.nav.modal('ScanPage');
    if (!text) return undefined;
    return this.codes.lookUp(async (selectSchool) => {
      const { scene, domain, params } = await this.codes.read(text);
      if (scene !== 'area' && !(allowDevices && scene === 'equipment')) return refuse(`${UNSUPPORTED_CODE}，再试试吧`);
      selectSchool(domain);
      return scene === 'area' ? this.readArea(params.id, kind) : this.readDevice(params.id);
    });
  }

  private async readArea(id: string, kind: string): Promise<Scanned> {
    const area = await dataOf(this.api.module<SchoolArea>('danger_url', `/v1/area/${pathSegment(id)}/readByIdentity`));
    if (!area.enabled) return refuse('该区域已被禁用');
    return area.codeSupport?.includes(kind) ? { area } : refuse('该区域暂不支持此应用扫码上报');
  }

  private async readDevice(identity: string): Promise<Scanned> {
    const unit = await dataOf(this.equipment.unit(identity));
    if (unit.state === 'SCRAPPED') return refuse('当前设备已报废，无法报修');
    if (unit.state === 'REPAIRING') return refuse('设备已上报故障');
    return { equipment: { ...unit, name: unit.device?.name ?? '' } };
  }
}

async function dataOf<T>(request: Promise<Reply<T>>): Promise<NonNullable<T>> {
  const reply = await request;
  if (!reply.ok) {
    const reason = reply.status === 1005 ? '抱歉，你没有此区域上报权限' : reasonOf(reply, UNSUPPORTED_CODE);
    return refuse(reason, 'toast');
  }
  return reply.data ?? refuse('二维码解析失败');
}
