/*
 * Passes both questions to the phone's app launcher; a rejected launch becomes false in `open`,
 * while errors in `has` reach the caller.
 */
import { AppLauncher } from '@capacitor/app-launcher';
import type { OtherApps } from './other-apps';

export class PhoneApps implements OtherApps {
  async has(app: string): Promise<boolean> {
    return (await AppLauncher.canOpenUrl({ url: app })).value;
  }

  async open(address: string): Promise<boolean> {
    try {
      return (await AppLauncher.openUrl({ url: address })).completed;
    } catch {
      return false;
    }
  }
}
