import { Injectable, inject } from '@angular/core';
import { AccountService } from '../account/account.service';
import { UtilService } from '../dialogs/util.service';
import { featureOf, roleOf } from '../features/features';
import { NavService } from '../navigation/nav.service';
import { ProfileService, type Role } from '../profile.service';
import type { SchoolArea } from '../school/school-area';
import { QrcodeService, type AreaTasks } from './qrcode.service';

@Injectable({ providedIn: 'any' })
export class ScanService {
  private readonly account = inject(AccountService);
  private readonly nav = inject(NavService);
  private readonly profile = inject(ProfileService);
  private readonly qrcode = inject(QrcodeService);
  private readonly util = inject(UtilService);

  /**
   * Scans a code. Opens the page of a device, or the open records of an area. If no records are found, opens the
   * form for a new report.
   */
  async scanQR(
    showTasks: (tasks: AreaTasks) => unknown = (data) => this.open('UserTaskPage', { data }),
  ): Promise<void> {
    if (!this.profile.user()) return this.util.presentToast('您尚未注册');
    const text = await this.nav.modal('ScanPage');
    const result = text ? await this.qrcode.checkQrcode(text, true) : false;
    if (!result) return;
    if ('equipment' in result) await this.open('EquipmentDetailPage', { ...result }, roleOf('equipment'));
    else if (result.list?.length) await showTasks(result);
    else await this.pushAddPage(result.area);
  }

  /** Whether the user may report something in this area. Also true until the user's permissions are loaded. */
  mayReport(area: SchoolArea): boolean {
    return !this.hasPermissions() || !!this.reportPage(area);
  }

  async pushAddPage(area: SchoolArea): Promise<void> {
    if (!this.hasPermissions() && !(await this.loadPermissions())) return;
    const page = this.reportPage(area);
    if (page) await this.open(page, { area: { id: area.id, name: area.name } });
    else this.util.ionAlert('该二维码未开放相关服务');
  }

  /** Returns the form for the first kind of report that the area accepts and the user may create. */
  private reportPage({ codeSupport = '' }: SchoolArea): string | undefined {
    const kinds = codeSupport.split(',').map(featureOf);
    return kinds.find((kind) => kind?.create && this.profile.checkPermission(kind.create))?.report;
  }

  private hasPermissions(): boolean {
    return !!this.profile.permissions()?.[this.profile.currentRet()?.domainUserId ?? ''];
  }

  /** Returns false after a failure, or if the user has closed the cover. */
  private async loadPermissions(): Promise<boolean> {
    const uncover = this.util.presentLoading();
    const isLoaded = await this.account.registerPermission();
    return uncover() && isLoaded;
  }

  private async open(name: string, params: Record<string, unknown>, role?: Role): Promise<void> {
    const relation = this.profile.relationAs(role);
    if (!(await this.nav.pushNamed(name, params, relation))) this.util.presentToast('抱歉：该应用暂时维护中');
  }
}
