import type { PushChannels } from '../deployment';
import { deviceService } from './device';

export interface PushEvent {
  /** "notificationOpened" when the user tapped it; every other known kind is an arrival. */
  kind: string;
  /** A record on iOS, its JSON text elsewhere. */
  extra: unknown;
}

/** What the app asks of a push service. The vendor's client goes behind it. */
export interface PushClient {
  /** Brings the service up, and asks the user whether it may show notifications. */
  start(channels?: PushChannels): Promise<void>;
  /** The phone's registration id, or null when the service gives none. */
  registrationId(): Promise<string | null>;
  /** What arrived before is handed over then: a notification may have started the app. */
  listen(handler: (event: PushEvent) => void): void;
}

export const PUSH = deviceService<PushClient>(
  'push',
  () => import('./push.phone').then((m) => new m.PhonePush()),
  () => import('./push.browser').then((m) => new m.BrowserPush()),
);
