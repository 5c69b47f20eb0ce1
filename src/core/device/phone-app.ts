import { deviceService } from './device';

/** Storage, version, back key and exit of the installed app. */
export interface PhoneApp {
  /** Reads a stored value, such as whether the app has run before. Signing out doesn't delete these values. */
  read(key: string): Promise<unknown>;
  write(key: string, value: unknown): Promise<void>;
  readTokens(): Promise<{ token: string | null; busToken: string | null }>;
  writeToken(key: 'token' | 'busToken', value: string | null): void;
  /** Hides the splash screen, and lets the page extend under the status bar. */
  ready(): void;
  version(): Promise<string>;
  onBackKey(pressed: () => void): void;
  /** Closes the app. Does nothing on iOS, where apps can't close themselves. */
  exit(): void;
}

export const PHONE_APP = deviceService<PhoneApp>(
  'app',
  () => import('./phone-app.phone').then((m) => new m.InstalledApp()),
  () => import('./phone-app.browser').then((m) => new m.BrowserApp()),
);
