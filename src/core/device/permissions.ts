import type { PermissionState } from '@capacitor/core';
import { deviceService } from './device';

export type PermissionName = 'camera' | 'microphone' | 'storage' | 'localNetwork';

export interface Permissions {
  /** Returns "denied" if the phone no longer asks the user. */
  state(name: PermissionName): Promise<PermissionState>;
  /** Asks the user, if the phone still allows that, and returns the new state. */
  ask(name: PermissionName): Promise<PermissionState>;
  /** Opens the phone's settings or this app's page in them. iOS can only open the app's page. */
  openSettings(page: 'settings' | 'application_details'): Promise<void>;
}

export const PERMISSIONS = deviceService<Permissions>(
  'permissions',
  () => import('./permissions.phone').then((m) => new m.PhonePermissions()),
  () => import('./permissions.browser').then((m) => new m.BrowserPermissions()),
);
