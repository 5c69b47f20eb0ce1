import { getSuffix, safeFileName } from '../texts/texts';
import { ionDateFormate } from '../texts/times';

/** Is told what share of the file has arrived: 0 to 1. */
export type Progress = (share: number) => void;

/** Brings one file to the servers, or as much of it as still misses there. The signal stops it. */
export type Bring<T> = (progress?: Progress, signal?: AbortSignal) => Promise<T>;

/** How far a storage has a file: without a checkpoint, its client starts anew. */
export interface Begun {
  checkpoint?: unknown;
}

/**
 * Stores a file under its key and answers the address at which everybody finds it. The checkpoint is kept for a later
 * call, and dropped when the storage doesn't know the upload any more.
 */
export type Store = (
  key: string,
  file: File,
  begun: Begun,
  progress?: Progress,
  signal?: AbortSignal,
) => Promise<string>;

/** Where uploads go, as the platform hands it out. Which fields are there depends on the provider. */
export interface StorageConfig {
  /** 2 is Alibaba Cloud, 4 Huawei Cloud; the others can't be reached from a phone. */
  type: number | string;

  AccessKeyID: string;
  AccessKeySecret: string;
  SecurityToken: string;
  Bucket: string;
  Region: string;
  /** When the temporary credentials lapse, in epoch milliseconds. */
  Expiration?: number | string;

  huaweiAccessKey: string;
  huaweiSecretKey: string;
  huaweiEndPoint: string;
  huaweiBucketName: string;
  huaweiDomain: string;
}

let lastKey = 0;

/** The key of a file: its kind, its day, its name and a time that no other file has. */
export function objectKey(fileName: string, now = new Date()): string {
  lastKey = Math.max(now.getTime(), lastKey + 1);
  // Addresses travel joined by ",".
  const name = safeFileName(fileName.replaceAll(',', '_'));
  const suffix = getSuffix(name);
  const day = ionDateFormate(now, 'yyyyMMdd');
  return `public/${suffix.toLowerCase()}/${day}/${name.slice(0, -suffix.length - 1)}_${lastKey}.${suffix}`;
}
