import { Badge as Plugin } from '@capawesome/capacitor-badge';
import type { Badge } from './badge';

export class PhoneBadge implements Badge {
  async set(count: number): Promise<void> {
    try {
      if ((await Plugin.isSupported()).isSupported) await Plugin.set({ count });
    } catch (error) {
      console.debug(error);
    }
  }
}
