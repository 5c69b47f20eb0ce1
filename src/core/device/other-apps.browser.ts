import type { OtherApps } from './other-apps';

/** Opens addresses in a new tab. Browsers don't tell web pages which apps are installed. */
export class BrowserTabs implements OtherApps {
  async has(): Promise<boolean> {
    return false;
  }

  async open(address: string): Promise<boolean> {
    window.open(address, '_blank', 'noopener');
    return true;
  }
}
