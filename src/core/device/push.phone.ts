import { registerPlugin, type PluginListenerHandle } from '@capacitor/core';
import type { PushClient, PushEvent } from './push';

/** The native side that wraps the vendor's push SDK, under the name that it registers itself with. */
interface MobilePushPlugin {
  getRegistrationId(): Promise<{ registrationId?: string }>;
  addListener(event: 'push', handler: (event: PushEvent) => void): Promise<PluginListenerHandle>;
}

const MobilePush = registerPlugin<MobilePushPlugin>('MobilePush');

export class PhonePush implements PushClient {
  async registrationId(): Promise<string | null> {
    try {
      return (await MobilePush.getRegistrationId()).registrationId ?? null;
    } catch {
      return null;
    }
  }

  listen(handler: (event: PushEvent) => void): void {
    void MobilePush.addListener('push', handler);
  }
}
