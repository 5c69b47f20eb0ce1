import type { PermissionState } from '@capacitor/core';
import { deviceService } from './device';

export type PermissionName = 'camera' | 'microphone' | 'storage' | 'localNetwork';

export interface Permissions {
  /** Returns "denied" if the user has refused for good. The system then doesn't show its question any more. */
  state(name: PermissionName): Promise<PermissionState>;
  /** Lets the system ask the user, if it still does, and returns the new state. */
  ask(name: PermissionName): Promise<PermissionState>;
  /** Opens the system's settings, or this app's page in them. */
  openSettings(page: 'settings' | 'application_details'): Promise<void>;
}

export const PERMISSIONS = deviceService<Permissions>(
  'permissions',
  () => import('./permissions.phone').then((m) => new m.PhonePermissions()),
  () => import('./permissions.browser').then((m) => new m.BrowserPermissions()),
);
