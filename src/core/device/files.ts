import { deviceService } from './device';

/** Where a file lies: in the download folder, which the user finds as well, or in the app's own. */
export type Folder = 'download' | 'own';

export interface Transfer {
  headers?: Record<string, string>;
  /** Bytes so far, and all of them; 0 while nobody knows how many. */
  progress?: (loaded: number, total: number) => void;
  signal?: AbortSignal;
}

/** The files that the app keeps on the phone, each under its name alone. */
export interface Files {
  /** Fetches an address into a file. It fails with a `TransferError` and leaves nothing behind then. */
  fetch(address: string, name: string, folder: Folder, transfer?: Transfer): Promise<void>;
  has(name: string, folder: Folder): Promise<boolean>;
  read(name: string, folder: Folder): Promise<Blob>;
  /** A file that isn't there counts as removed. */
  remove(name: string, folder: Folder): Promise<void>;
  /** Hands the file to whoever can show its type; it fails when nobody can. */
  open(name: string, folder: Folder, type: string): Promise<void>;
}

export const FILES = deviceService<Files>(
  'files',
  () => import('./files.phone').then((m) => new m.PhoneFiles()),
  () => import('./files.browser').then((m) => new m.BrowserFiles()),
);
