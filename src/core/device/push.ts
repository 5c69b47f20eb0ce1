import type { PushChannels } from '../deployment';
import { deviceService } from './device';

export interface PushEvent {
  /**
   * "notificationOpened" after a tap on the notification, or one of the `ARRIVAL_KINDS` in `push.util.ts` when a
   * message arrives.
   */
  kind: string;
  /** An object on iOS, and its JSON text on Android. */
  extra: unknown;
}

export interface PushClient {
  /** Starts the service, and asks the user for permission to show notifications. */
  start(channels?: PushChannels): Promise<void>;
  /** Returns the phone's registration id, or null if the service has none. */
  registrationId(): Promise<string | null>;
  /** Calls `handler` for each event, even for the notification tap that started the app. */
  listen(handler: (event: PushEvent) => void): void;
}

export const PUSH = deviceService<PushClient>(
  'push',
  () => import('./push.phone').then((m) => new m.PhonePush()),
  () => import('./push.browser').then((m) => new m.BrowserPush()),
);
