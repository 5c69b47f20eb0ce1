import type { Permissions } from './permissions';

/** A browser asks by itself, when something is used. */
export class BrowserPermissions implements Permissions {
  async held(): Promise<boolean> {
    return true;
  }

  async ask(): Promise<boolean> {
    return true;
  }

  async openSettings(): Promise<void> {
    // No page can open a browser's settings.
  }
}
