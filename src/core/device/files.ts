import { deviceService } from './device';

export interface Transfer {
  headers?: Record<string, string>;
  /** Bytes so far, and all of them; 0 while nobody knows how many. */
  progress?: (loaded: number, total: number) => void;
  signal?: AbortSignal;
}

/** The phone's download folder, where the user finds the files as well. Each is known by its name. */
export interface Files {
  /** Fetches an address into a file. It fails with a `TransferError` and leaves nothing behind then. */
  fetch(address: string, name: string, transfer?: Transfer): Promise<void>;
  /** Whether the name is taken: by a file, or by one that is still to be removed. */
  has(name: string): Promise<boolean>;
  read(name: string): Promise<Blob>;
  /** A file that isn't there counts as removed. */
  remove(name: string): Promise<void>;
  /** Hands the file to whoever can show its type; it fails when nobody can. */
  open(name: string, type: string): Promise<void>;
}

export const FILES = deviceService<Files>(
  'files',
  () => import('./files.phone').then((m) => new m.PhoneFiles()),
  () => import('./files.browser').then((m) => new m.BrowserFiles()),
);
