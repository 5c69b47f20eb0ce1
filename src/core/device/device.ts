import { InjectionToken } from '@angular/core';

/** The phone's native side is there before the first script runs. */
const bridge = (globalThis as { Capacitor?: { isNativePlatform?(): boolean; getPlatform?(): string } }).Capacitor;

/** The app runs installed on a phone, not as a page in a browser. */
export const onPhone = bridge?.isNativePlatform?.() ?? false;

/** "android", "ios", or "web" in any browser. */
export const platform = onPhone ? (bridge?.getPlatform?.() ?? 'web') : 'web';

type Loader<T> = () => Promise<T>;

/**
 * A device service with two implementations. The right one is chosen once and loaded at its first use:
 * `const scanner = await inject(SCANNER)()`.
 */
export function deviceService<T>(name: string, phone: Loader<T>, browser: Loader<T>): InjectionToken<Loader<T>> {
  return new InjectionToken<Loader<T>>(name, {
    providedIn: 'root',
    factory: () => {
      let loaded: Promise<T> | undefined;
      return () =>
        (loaded ??= (onPhone ? phone : browser)().catch((error) => {
          // What is lost with the connection is asked for again.
          loaded = undefined;
          throw error;
        }));
    },
  });
}
