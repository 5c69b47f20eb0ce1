import type { Permissions } from './permissions';

/** Always granted, because the browser itself asks the user. */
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
