import { deviceService } from './device';

/** The app as the phone's system sees it. */
export interface PhoneApp {
  /** The first run so far, and what else must survive a sign-out. Asynchronous, as the phone's own store is. */
  read(key: string): Promise<unknown>;
  write(key: string, value: unknown): Promise<void>;
  readTokens(): Promise<{ token: string | null; busToken: string | null }>;
  writeToken(key: 'token' | 'busToken', value: string | null): void;
  /** Shows the first page: splash screen away, content under the status bar. */
  ready(): void;
  version(): Promise<string>;
  onBackKey(pressed: () => void): void;
  /** Ends the app; iOS lets none do so, and it stays. */
  exit(): void;
}

export const PHONE_APP = deviceService<PhoneApp>(
  'app',
  () => import('./phone-app.phone').then((m) => new m.InstalledApp()),
  () => import('./phone-app.browser').then((m) => new m.BrowserApp()),
);
