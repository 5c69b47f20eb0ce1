import { browserDevice, pushes } from './browser-device';
import type { PushClient, PushEvent } from './push';

/** Receives push messages from `browserDevice.push`. */
export class BrowserPush implements PushClient {
  async start(): Promise<void> {
    // Browsers need no permission for these messages.
  }

  async registrationId(): Promise<string> {
    return 'browser';
  }

  listen(handler: (event: PushEvent) => void): void {
    browserDevice.push = (kind, extra) => handler({ kind, extra });
    pushes.splice(0).forEach(handler);
  }
}
