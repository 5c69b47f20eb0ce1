import { deviceService } from './device';

export interface Installer {
  /** Downloads a package into the app's own folder. `progress` receives a share from 0 to 1. */
  fetch(address: string, progress: (part: number) => void): Promise<void>;
  /** Opens the downloaded package in Android's installer. Resolves with false if there is no package. */
  install(): Promise<boolean>;
}

export const PACKAGE = { name: 'campus.apk', type: 'application/vnd.android.package-archive' };

export const INSTALLER = deviceService<Installer>(
  'installer',
  () => import('./installer.phone').then((m) => new m.PhoneInstaller()),
  () => import('./installer.browser').then((m) => new m.BrowserInstaller()),
);
