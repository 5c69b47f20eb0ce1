import type { Badge } from './badge';
import { browserDevice } from './browser-device';

export class BrowserBadge implements Badge {
  async set(count: number): Promise<void> {
    browserDevice.badge = count;
  }
}
