import type { PermissionState } from '@capacitor/core';
import { deviceService } from './device';

export type PermissionName = 'camera' | 'microphone' | 'storage' | 'localNetwork';

export interface Permissions {
  /** "denied" once the user has refused for good: the system's question doesn't show any more. */
  state(name: PermissionName): Promise<PermissionState>;
  /** Shows the system's own question, where it still asks, and answers with the state after it. */
  ask(name: PermissionName): Promise<PermissionState>;
  /** The system's settings, or this app's page in them. */
  openSettings(page: 'settings' | 'application_details'): Promise<void>;
}

export const PERMISSIONS = deviceService<Permissions>(
  'permissions',
  () => import('./permissions.phone').then((m) => new m.PhonePermissions()),
  () => import('./permissions.browser').then((m) => new m.BrowserPermissions()),
);
