import { deviceService } from './device';

/** Starts other installed apps, and opens web pages in the phone's browser. */
export interface OtherApps {
  /** Whether an app is installed. `app` is its package name on Android, and an address that opens it on iOS. */
  has(app: string): Promise<boolean>;
  /**
   * Opens an address such as "https:…" or "tel:…", or starts an app (named as in `has`). Resolves with false on
   * failure.
   */
  open(address: string): Promise<boolean>;
}

export const OTHER_APPS = deviceService<OtherApps>(
  'other apps',
  () => import('./other-apps.phone').then((m) => new m.PhoneApps()),
  () => import('./other-apps.browser').then((m) => new m.BrowserTabs()),
);
