import { deviceService } from './device';

export type PermissionName = 'camera' | 'microphone' | 'storage' | 'localNetwork';

export interface Permissions {
  held(name: PermissionName): Promise<boolean>;
  /** Shows the system's own question. */
  ask(name: PermissionName): Promise<boolean>;
  /** The system's settings, or this app's page in them. */
  openSettings(page: 'settings' | 'application_details'): Promise<void>;
}

export const PERMISSIONS = deviceService<Permissions>(
  'permissions',
  () => import('./permissions.phone').then((m) => new m.PhonePermissions()),
  () => import('./permissions.browser').then((m) => new m.BrowserPermissions()),
);
