import { registerPlugin, type PluginListenerHandle } from '@capacitor/core';
import type { PushChannels } from '../deployment';
import { platform } from './device';
import type { PushClient, PushEvent } from './push';

/** The native side that wraps the vendor's push SDK, under the name that it registers itself with. */
interface MobilePushPlugin {
  /** Android: brings up the service with the vendors' channels. */
  initialize(options: { identifier: string; channels?: PushChannels }): Promise<void>;
  /** Asks the user whether notifications may be shown. */
  requestPermissions(): Promise<unknown>;
  getRegistrationId(): Promise<{ registrationId?: string }>;
  addListener(event: 'push', handler: (event: PushEvent) => void): Promise<PluginListenerHandle>;
}

const MobilePush = registerPlugin<MobilePushPlugin>('MobilePush');

export class PhonePush implements PushClient {
  async start(channels?: PushChannels): Promise<void> {
    if (platform === 'android') await MobilePush.initialize({ identifier: '1', channels });
    await MobilePush.requestPermissions();
  }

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
