import { browserDevice, pushes } from './browser-device';
import type { PushClient, PushEvent } from './push';

/** A browser gets its pushes from `browserDevice.push`. */
export class BrowserPush implements PushClient {
  async start(): Promise<void> {
    // A browser needs no permission for its own events.
  }

  async registrationId(): Promise<string> {
    return 'browser';
  }

  listen(handler: (event: PushEvent) => void): void {
    browserDevice.push = (kind, extra) => handler({ kind, extra });
    pushes.splice(0).forEach(handler);
  }
}
