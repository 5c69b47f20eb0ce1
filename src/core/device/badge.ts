import { deviceService } from './device';

/** The number on the app's icon. */
export interface Badge {
  /** Shows the number, or removes it if it is 0. Phones without badges ignore the call. */
  set(count: number): Promise<void>;
}

export const BADGE = deviceService<Badge>(
  'badge',
  () => import('./badge.phone').then((m) => new m.PhoneBadge()),
  () => import('./badge.browser').then((m) => new m.BrowserBadge()),
);
