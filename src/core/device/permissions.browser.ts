import type { Permissions } from './permissions';

/** A browser asks by itself, when something is used. */
export class BrowserPermissions implements Permissions {
  async state() {
    return 'granted' as const;
  }

  async ask() {
    return 'granted' as const;
  }

  async openSettings(): Promise<void> {
    // No page can open a browser's settings.
  }
}
