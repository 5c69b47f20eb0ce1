import { Injectable, inject } from '@angular/core';
import { errCode, TRANSFER_CODE } from '../device/transfer-errors';
import { UtilService } from '../dialogs/util.service';
import { ApiService, isSessionOver, type Reply } from '../requests/api.service';
import { decryptDES } from '../requests/cipher';
import { SettingService } from '../setting.service';
import { millisecondsOf } from '../texts/times';
import {
  objectKey,
  type Uploader,
  type Progress,
  type StorageConfig,
  type StoreFile,
  type UploadState,
} from './storage';

/** The reply of the upload service for a voice note or another small file. */
export interface UploadReply {
  url: string;
  fileSize?: number;
  mediaDuration?: string | number;
}

interface UploadStorage {
  store: StoreFile;
  /** Identifies the storage and the bucket. */
  id: string;
  expiresAt: number;
}

/** How long a configuration with fixed credentials is used. */
const DEFAULT_LIFETIME_MS = 300_000;
const TIMEOUT_MS = 120_000;
/** The slowest expected speed. Large files get more time. */
const MIN_BYTES_PER_MS = 20;

/** Loads the storage client for a `StorageConfig.type`. */
const PROVIDERS: Record<string, (config: StorageConfig) => Promise<StoreFile>> = {
  2: async (config) => (await import('./oss')).ossStore(config),
  4: async (config) => (await import('./obs')).obsStore(config),
};

/** Uploads files. Forms then send only the addresses. */
@Injectable({ providedIn: 'root' })
export class UploadService {
  private readonly api = inject(ApiService);
  private readonly setting = inject(SettingService);
  private readonly util = inject(UtilService);
  private storage?: UploadStorage;

  /** Returns a function that uploads the file. After a failure, call it again to continue. */
  prepareUpload(file: File): Uploader<string> {
    const key = objectKey(file.name);
    const states: Record<string, UploadState> = {};
    const upload = async (progress?: Progress, signal?: AbortSignal, mayRetry = true): Promise<string> => {
      const storage = await this.loadOss();
      signal?.throwIfAborted();
      if (!storage) throw new Error('no storage');
      const state = (states[storage.id] ??= {});
      const hadCheckpoint = !!state.checkpoint;
      try {
        return await storage.store(key, file, state, progress, signal);
      } catch (error) {
        // The configuration may be outdated, so the next attempt loads it again.
        this.storage = undefined;
        // Tries again immediately if the storage has deleted the unfinished upload or the configuration has expired.
        const isOutdated = (hadCheckpoint && !state.checkpoint) || storage.expiresAt <= Date.now();
        if (mayRetry && isOutdated) return upload(progress, signal, false);
        throw error;
      }
    };
    return upload;
  }

  /** Returns the storage for uploads, or undefined if it can't be used. */
  async loadOss(): Promise<UploadStorage | undefined> {
    if (!this.storage || !(this.storage.expiresAt > Date.now())) {
      this.storage = await this.loadConfig().catch(() => undefined);
    }
    return this.storage;
  }

  /** Uploads a voice note or another small file. */
  async send(content: Blob, name = 'file.mp3', type = 'audio/wav'): Promise<Reply<UploadReply>> {
    const form = new FormData();
    form.append('file', new File([content], name, { type }));
    const failure = (status: number): Reply<never> => {
      return { ok: false, refused: !status, status, message: errCode({ code: status }) };
    };
    try {
      const signal = AbortSignal.timeout(TIMEOUT_MS + content.size / MIN_BYTES_PER_MS);
      const response = await fetch(encodeURI(this.setting.Upload.url), { method: 'POST', body: form, signal });
      const { result } = (await response.json()) as { result?: UploadReply };
      return response.ok && result?.url ? { ok: true, data: result } : failure(0);
    } catch (error) {
      // A `SyntaxError` means that the reply isn't JSON.
      return failure(error instanceof SyntaxError ? 0 : TRANSFER_CODE.noConnection);
    }
  }

  private async loadConfig(): Promise<UploadStorage | undefined> {
    const encrypted = await this.api.businessQuiet<string>('/v1/oss/encrypt/config', 'tps_url');
    if (encrypted.ok) return openStorage(decryptConfig(encrypted.data, this.setting.upload_key));
    if (encrypted.refused) return undefined;
    if (isSessionOver(encrypted)) {
      // This toast also replaces the caller's own message.
      this.util.presentToast(encrypted.message);
      return undefined;
    }
    const credentials = await this.api.businessQuiet<StorageConfig>('/v1/oss/sts', 'tps_url');
    return credentials.ok && credentials.data ? openStorage({ ...credentials.data, type: 2 }) : undefined;
  }
}

function decryptConfig(text: string, key: string): StorageConfig | undefined {
  try {
    return JSON.parse(decryptDES(text, key)) as StorageConfig;
  } catch {
    return undefined;
  }
}

async function openStorage(config?: StorageConfig): Promise<UploadStorage | undefined> {
  const store = config && (await PROVIDERS[config.type]?.(config));
  if (!store) return undefined;
  const id = [config.type, config.Region, config.Bucket, config.huaweiEndPoint, config.huaweiBucketName].join();
  const expiresAt = Number(config.type) === 2 ? millisecondsOf(config.Expiration) : Date.now() + DEFAULT_LIFETIME_MS;
  return { store, id, expiresAt };
}
