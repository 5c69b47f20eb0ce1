import { deviceService } from './device';

/** The number on the app's icon. */
export interface Badge {
  /** 0 takes it away. A phone without badges ignores it. */
  set(count: number): Promise<void>;
}

export const BADGE = deviceService<Badge>(
  'badge',
  () => import('./badge.phone').then((m) => new m.PhoneBadge()),
  () => import('./badge.browser').then((m) => new m.BrowserBadge()),
);
