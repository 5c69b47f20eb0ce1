import { deviceService } from './device';

/** What lies outside this app: other installed apps, and the system's own browser. */
export interface OtherApps {
  /** Whether an app of that package name (Android) or for that address (iOS) is installed. */
  has(app: string): Promise<boolean>;
  /** Starts an app by its package name (Android) or its address (iOS), or opens a web address; false when it fails. */
  open(address: string): Promise<boolean>;
}

export const OTHER_APPS = deviceService<OtherApps>(
  'other apps',
  () => import('./other-apps.phone').then((m) => new m.PhoneApps()),
  () => import('./other-apps.browser').then((m) => new m.BrowserTabs()),
);
