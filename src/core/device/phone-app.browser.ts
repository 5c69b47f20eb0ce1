/*
 * Plays the part of the installed app in a browser. Values are kept as JSON in the local storage
 * under the prefix `app.`, and tokens as plain text under their own names. The back key and the
 * exit only leave a mark in `browserDevice`.
 */
import { version } from '../../../package.json';
import { browserDevice } from './browser-device';
import type { PhoneApp } from './phone-app';

const TOKENS = ['token', 'busToken'] as const;

export class BrowserApp implements PhoneApp {
  async read(key: string): Promise<unknown> {
    return JSON.parse(localStorage.getItem(`app.${key}`) ?? 'null');
  }

  async write(key: string, value: unknown): Promise<void> {
    localStorage.setItem(`app.${key}`, JSON.stringify(value));
  }

  async readTokens() {
    // The results are matched by position, so these names must keep the order of `TOKENS`.
    const [token = null, busToken = null] = TOKENS.map((key) => localStorage.getItem(key));
    return { token, busToken };
  }

  writeToken(key: 'token' | 'busToken', value: string | null): void {
    if (value === null) localStorage.removeItem(key);
    else localStorage.setItem(key, value);
  }

  ready(): void {
    // Browsers show no splash screen.
  }

  async version(): Promise<string> {
    return version;
  }

  onBackKey(pressed: () => void): void {
    browserDevice.back = pressed;
  }

  exit(): void {
    browserDevice.exited = true;
  }
}
