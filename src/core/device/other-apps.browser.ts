import type { OtherApps } from './other-apps';

/** Opens web pages only, because browsers can't start other apps. */
export class BrowserTabs implements OtherApps {
  async has(): Promise<boolean> {
    return false;
  }

  async open(address: string): Promise<boolean> {
    window.open(address, '_blank', 'noopener');
    return true;
  }
}
