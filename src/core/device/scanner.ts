import { deviceService } from './device';

export interface Scanner {
  /**
   * Reads one code. Resolves with null if the scanner is closed without a code. Browsers show the camera in `preview`,
   * phones on the whole screen. If the camera can't be used, calls `noCamera`. The promise then stays pending, so that
   * the scan page stays open and can show the reason.
   */
  scan(options: {
    preview: HTMLElement;
    frontCamera: boolean;
    signal: AbortSignal;
    noCamera(): void;
  }): Promise<string | null>;
  /** Switches the light during a scan. Phones have their own button for it. */
  light(on: boolean): void;
}

export const SCANNER = deviceService<Scanner>(
  'scanner',
  () => import('./scanner.phone').then((m) => new m.PhoneScanner()),
  () => import('./scanner.browser').then((m) => new m.BrowserScanner()),
);
