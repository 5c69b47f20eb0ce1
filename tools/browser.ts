/*
 * Searches the `PATH` folders for an executable with a known name.
 */
import { accessSync, constants } from 'node:fs';
import { delimiter, join } from 'node:path';

const NAMES = ['chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];

/** Returns `CHROME_BIN`, or else a Chromium on the `PATH`. */
export function findBrowser(): string | undefined {
  const folders = process.env['PATH']?.split(delimiter) ?? [];
  // Names come first: an earlier name in the last folder beats a later name in the first.
  const paths = NAMES.flatMap((name) => folders.map((folder) => join(folder, name)));
  // An empty `CHROME_BIN` counts as unset.
  return process.env['CHROME_BIN'] || paths.find(isExecutable);
}

function isExecutable(path: string): boolean {
  try {
    // Throws instead of returning false.
    accessSync(path, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}
