import { getSuffix, safeFileName } from '../texts/texts';
import { ionDateFormate } from '../texts/times';

/** Receives the uploaded share of a file, from 0 to 1. */
export type Progress = (share: number) => void;

/** Uploads a file, or continues an upload that has failed. `signal` cancels the upload. */
export type Uploader<T> = (progress?: Progress, signal?: AbortSignal) => Promise<T>;

/** How far an upload has come. Without a checkpoint, the upload starts from the beginning. */
export interface UploadState {
  checkpoint?: unknown;
}

/**
 * Stores a file and returns its public address. After a failure, a call with the same `state` continues the upload if
 * possible.
 */
export type StoreFile = (
  key: string,
  file: File,
  state: UploadState,
  progress?: Progress,
  signal?: AbortSignal,
) => Promise<string>;

/** `type` determines which other fields exist. */
export interface StorageConfig {
  /** 2 for `ossStore`, 4 for `obsStore`. The app doesn't support other storages. */
  type: number | string;

  AccessKeyID: string;
  AccessKeySecret: string;
  SecurityToken: string;
  Bucket: string;
  Region: string;
  /** When the temporary credentials expire, in epoch milliseconds. */
  Expiration?: number | string;

  huaweiAccessKey: string;
  huaweiSecretKey: string;
  huaweiEndPoint: string;
  huaweiBucketName: string;
  huaweiDomain: string;
}

let lastKeyTime = 0;

/** Returns a unique key for a file. */
export function objectKey(fileName: string, now = new Date()): string {
  lastKeyTime = Math.max(now.getTime(), lastKeyTime + 1);
  // Replaces commas, because forms send addresses joined by ",".
  const name = safeFileName(fileName.replaceAll(',', '_'));
  const suffix = getSuffix(name);
  const day = ionDateFormate(now, 'yyyyMMdd');
  return `public/${suffix.toLowerCase()}/${day}/${name.slice(0, -suffix.length - 1)}_${lastKeyTime}.${suffix}`;
}
