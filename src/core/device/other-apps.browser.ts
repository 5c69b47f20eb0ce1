import type { OtherApps } from './other-apps';

/** Beside a page in a browser there are no apps, only other pages. */
export class BrowserTabs implements OtherApps {
  async has(): Promise<boolean> {
    return false;
  }

  async open(address: string): Promise<boolean> {
    window.open(address, '_blank', 'noopener');
    return true;
  }
}
