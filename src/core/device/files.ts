import { deviceService } from './device';

export interface Transfer {
  headers?: Record<string, string>;
  /** `total` is 0 if the size is unknown. */
  progress?: (loaded: number, total: number) => void;
  signal?: AbortSignal;
}

/** The download folder. On Android, the user can also open it outside the app. */
export interface Files {
  /** Downloads a file. After a failure, throws a `TransferError` and deletes the incomplete file. */
  fetch(address: string, name: string, transfer?: Transfer): Promise<void>;
  /** Whether the name is in use, even by a failed download that isn't deleted yet. */
  has(name: string): Promise<boolean>;
  read(name: string): Promise<Blob>;
  /** Deletes a file, if it exists. */
  remove(name: string): Promise<void>;
  /** Opens a file with an app for its type. Fails if there is no such app. */
  open(name: string, type: string): Promise<void>;
}

export const FILES = deviceService<Files>(
  'files',
  () => import('./files.phone').then((m) => new m.PhoneFiles()),
  () => import('./files.browser').then((m) => new m.BrowserFiles()),
);
