import { browserDevice } from './browser-device';
import type { PushClient, PushEvent } from './push';

/** A browser gets its pushes from `browserDevice.push`. */
export class BrowserPush implements PushClient {
  async registrationId(): Promise<string> {
    return 'browser';
  }

  listen(handler: (event: PushEvent) => void): void {
    browserDevice.push = (kind, extra) => handler({ kind, extra });
  }
}
