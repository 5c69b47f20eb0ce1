/*
 * Forwards the app's push calls to a native plugin. `start` prepares the service and asks for
 * permission, `registrationId` fetches the phone's id, and `listen` passes the plugin's events on
 * unchanged.
 */
import { registerPlugin, type PluginListenerHandle } from '@capacitor/core';
import type { PushChannels } from '../deployment';
import { platform } from './device';
import type { PushClient, PushEvent } from './push';

/** The native plugin that wraps the vendor's push SDK. */
interface MobilePushPlugin {
  /** Starts the push service with the channels of the phone makers. Android only. */
  initialize(options: { identifier: string; channels?: PushChannels }): Promise<void>;
  requestPermissions(): Promise<unknown>;
  getRegistrationId(): Promise<{ registrationId?: string }>;
  addListener(event: 'push', handler: (event: PushEvent) => void): Promise<PluginListenerHandle>;
}

const MobilePush = registerPlugin<MobilePushPlugin>('MobilePush');

export class PhonePush implements PushClient {
  async start(channels?: PushChannels): Promise<void> {
    // Awaited, so that Android asks for permission only after the service is initialized. If this
    // step fails, the user isn't asked, and `start` rejects.
    if (platform === 'android') await MobilePush.initialize({ identifier: '1', channels });
    await MobilePush.requestPermissions();
  }

  async registrationId(): Promise<string | null> {
    try {
      // An answer without an id and a failed call both end as null, so callers have a single case
      // to handle.
      return (await MobilePush.getRegistrationId()).registrationId ?? null;
    } catch {
      return null;
    }
  }

  listen(handler: (event: PushEvent) => void): void {
    void MobilePush.addListener('push', handler);
  }
}
