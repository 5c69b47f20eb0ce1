import { deviceService } from './device';

export interface Scanner {
  /**
   * Reads one code; null when closed without one. A phone opens a reader of its own over the whole screen; a browser
   * shows its camera in `preview`. Without a camera, or the permission for it, both call `noCamera` and don't answer.
   */
  scan(options: {
    preview: HTMLElement;
    frontCamera: boolean;
    signal: AbortSignal;
    noCamera(): void;
  }): Promise<string | null>;
  /** Switches the lamp of the running scan. */
  light(on: boolean): void;
}

export const SCANNER = deviceService<Scanner>(
  'scanner',
  () => import('./scanner.phone').then((m) => new m.PhoneScanner()),
  () => import('./scanner.browser').then((m) => new m.BrowserScanner()),
);
