/*
 * Connects the app to the phone's plugins: ordinary values are stored as JSON in the preferences,
 * and the two tokens in the secure storage. `writeToken`, `ready`, `onBackKey` and `exit` start
 * their plugin calls without waiting, so they return before the phone has finished.
 */
import { SecureStorage } from '@aparajita/capacitor-secure-storage';
import { App } from '@capacitor/app';
import { Keyboard } from '@capacitor/keyboard';
import { Preferences } from '@capacitor/preferences';
import { SplashScreen } from '@capacitor/splash-screen';
import { StatusBar } from '@capacitor/status-bar';
import { platform } from './device';
import type { PhoneApp } from './phone-app';

export class InstalledApp implements PhoneApp {
  async read(key: string): Promise<unknown> {
    // A key without a value gives null, because the text "null" is parsed in its place.
    return JSON.parse((await Preferences.get({ key })).value ?? 'null');
  }

  async write(key: string, value: unknown): Promise<void> {
    await Preferences.set({ key, value: JSON.stringify(value) });
  }

  async readTokens() {
    const [token, busToken] = await Promise.all([SecureStorage.get('token'), SecureStorage.get('busToken')]);
    return { token: token as string | null, busToken: busToken as string | null };
  }

  writeToken(key: 'token' | 'busToken', value: string | null): void {
    // Null deletes the entry. The caller gets no promise, so it can't tell when the change is
    // stored.
    void (value === null ? SecureStorage.remove(key) : SecureStorage.set(key, value));
  }

  ready(): void {
    void StatusBar.setOverlaysWebView({ overlay: true });
    // Shows the button "完成", which closes the keyboard. Android has a key for this, and rejects the call.
    if (platform === 'ios') void Keyboard.setAccessoryBarVisible({ isVisible: true });
    void SplashScreen.hide();
  }

  async version(): Promise<string> {
    return (await App.getInfo()).version;
  }

  onBackKey(pressed: () => void): void {
    void App.addListener('backButton', pressed);
  }

  exit(): void {
    // Logs a failure here, because `exit` returns no promise on which a caller could catch it.
    App.exitApp().catch((error) => console.debug(error));
  }
}
