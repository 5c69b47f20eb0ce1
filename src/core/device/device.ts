import { InjectionToken } from '@angular/core';

/** On phones, Capacitor defines this object before the first script runs. */
const bridge = (globalThis as { Capacitor?: { isNativePlatform?(): boolean; getPlatform?(): string } }).Capacitor;

/** Whether the app runs on a phone, and not in a browser. */
export const onPhone = bridge?.isNativePlatform?.() ?? false;

/** "android", "ios", or "web" in any browser. */
export const platform = onPhone ? (bridge?.getPlatform?.() ?? 'web') : 'web';

type Loader<T> = () => Promise<T>;

/**
 * Creates a device service with one implementation for phones and one for browsers. The implementation is loaded when
 * it is first used: `const scanner = await inject(SCANNER)()`.
 */
export function deviceService<T>(name: string, phone: Loader<T>, browser: Loader<T>): InjectionToken<Loader<T>> {
  return new InjectionToken<Loader<T>>(name, {
    providedIn: 'root',
    factory: () => {
      let loaded: Promise<T> | undefined;
      return () =>
        (loaded ??= (onPhone ? phone : browser)().catch((error) => {
          // Lets the next call try again, because a browser may have been offline.
          loaded = undefined;
          throw error;
        }));
    },
  });
}
