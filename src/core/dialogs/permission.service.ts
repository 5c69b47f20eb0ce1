import { Injectable, inject } from '@angular/core';
import { PERMISSIONS, type PermissionName } from '../device/permissions';
import { UtilService } from './util.service';

/**
 * Explains and requests permissions on Android. iOS and browsers ask by themselves, so methods such as `requestCamera`
 * return true there. If the phone no longer asks the user because of earlier refusals, offers to open the system
 * settings.
 */
@Injectable({ providedIn: 'root' })
export class PermissionService {
  private readonly util = inject(UtilService);
  private readonly permissions = inject(PERMISSIONS);

  requestCamera(msg = '授权开启相机进行拍照或录像'): Promise<boolean> {
    return this.request('camera', msg);
  }

  requestRecord(msg = '授权开启录音权限'): Promise<boolean> {
    return this.request('microphone', msg);
  }

  requestStorage(msg = '授权开启文件存储权限'): Promise<boolean> {
    return this.request('storage', msg);
  }

  requestLocalNetwork(msg = '广播功能需要开启本地网络权限'): Promise<boolean> {
    return this.request('localNetwork', msg);
  }

  async openNativeSettings(tag: 'settings' | 'application_details' = 'settings'): Promise<void> {
    const agreed = await this.ask('需要到系统设置中手动配置', '前往配置');
    if (agreed) await (await this.permissions()).openSettings(tag);
  }

  private async request(name: PermissionName, message: string): Promise<boolean> {
    if (!this.util.isMobile()) return true;
    const permissions = await this.permissions();
    const before = await permissions.state(name).catch(() => 'prompt');
    if (before === 'granted') return true;
    if (this.util.isIos()) {
      if (before === 'denied') await this.openNativeSettings('application_details');
      return true;
    }
    if (!(await this.ask(message, '点击授权'))) return false;
    const after = await permissions.ask(name).catch(() => 'prompt');
    // If both states are "denied", Android hasn't asked the user, because of earlier refusals.
    if (before === 'denied' && after === 'denied') await this.openNativeSettings('application_details');
    return after === 'granted';
  }

  private ask(message: string, ok: string): Promise<boolean> {
    return this.util.ask({ message, cancel: '取消', ok, backdropDismiss: false });
  }
}
