import type { Permissions } from './permissions';

/** Always granted, because browsers ask the user themselves when a device is used. */
export class BrowserPermissions implements Permissions {
  async state() {
    return 'granted' as const;
  }

  async ask() {
    return 'granted' as const;
  }

  async openSettings(): Promise<void> {
    // Web pages can't open the browser's settings.
  }
}
