import { deviceService } from './device';

/** Replaces the installed app by a newer one. */
export interface Installer {
  /** Fetches a package into the app's own folder and tells how far it is, from 0 to 1. */
  fetch(address: string, progress: (part: number) => void): Promise<void>;
  /** Hands the fetched package to the system; false when it isn't there. */
  install(): Promise<boolean>;
}

export const PACKAGE = { name: 'campus.apk', type: 'application/vnd.android.package-archive' };

export const INSTALLER = deviceService<Installer>(
  'installer',
  () => import('./installer.phone').then((m) => new m.PhoneInstaller()),
  () => import('./installer.browser').then((m) => new m.BrowserInstaller()),
);
