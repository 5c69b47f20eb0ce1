import { Injectable, inject } from '@angular/core';
import { errCode } from '../device/transfer-errors';
import { ApiService, type Reply } from '../requests/api.service';
import { decryptDES } from '../requests/cipher';
import { SettingService } from '../setting.service';
import { millisecondsOf } from '../texts/times';
import { objectKey, type Begun, type Bring, type Progress, type StorageConfig, type Store } from './storage';

/** The reply of the upload service for a voice note or another small file. */
export interface UploadReply {
  url: string;
  fileSize?: number;
  mediaDuration?: string | number;
}

interface Held {
  store: Store;
  /** Identifies the storage and the bucket. */
  place: string;
  until: number;
}

/** How long to use a configuration that has no expiry time, in milliseconds. */
const LIFETIME = 300_000;
/** The timeout for voice notes and other small files, in milliseconds. Long recordings get more time. */
const TIME_OUT = 120_000;
const SLOWEST = 20; // bytes per millisecond

/** Each provider's client is loaded when it is needed for the first time. */
const PROVIDERS: Record<string, (config: StorageConfig) => Promise<Store>> = {
  2: async (config) => (await import('./oss')).ossStore(config),
  4: async (config) => (await import('./obs')).obsStore(config),
};

/** Uploads files. Forms then send only the addresses. */
@Injectable({ providedIn: 'root' })
export class UploadService {
  private readonly api = inject(ApiService);
  private readonly setting = inject(SettingService);
  private held?: Held;

  /**
   * Returns a function that uploads the file. After a failure, the next call continues the upload. Shows no messages.
   */
  storing(file: File): Bring<string> {
    const key = objectKey(file.name);
    const begunAt: Record<string, Begun> = {};
    const bring = async (progress?: Progress, signal?: AbortSignal, first = true): Promise<string> => {
      const held = await this.loadOss();
      signal?.throwIfAborted();
      if (!held) throw new Error('no storage');
      const begun = (begunAt[held.place] ??= {});
      const resumes = !!begun.checkpoint;
      try {
        return await held.store(key, file, begun, progress, signal);
      } catch (error) {
        // The configuration may be outdated, so the next attempt loads it again.
        this.held = undefined;
        // Tries again at once if the connection isn't to blame: the storage has dropped the upload, or the credentials
        // have expired meanwhile.
        const stale = (resumes && !begun.checkpoint) || held.until <= Date.now();
        if (first && stale) return bring(progress, signal, false);
        throw error;
      }
    };
    return bring;
  }

  /** Returns the storage for uploads, or undefined if the platform offers none that the app can use. */
  async loadOss(): Promise<Held | undefined> {
    if (!this.held || !(this.held.until > Date.now())) {
      this.held = await this.loadConfig().catch(() => undefined);
    }
    return this.held;
  }

  /** Uploads a voice note or another small file. The `status` of a failure is the code of a `TransferError`, or 0. */
  async send(content: Blob, name = 'file.mp3', type = 'audio/wav'): Promise<Reply<UploadReply>> {
    const form = new FormData();
    form.append('file', new File([content], name, { type }));
    const failure = (status: number): Reply<never> => {
      return { ok: false, refused: !status, status, message: errCode({ code: status }) };
    };
    try {
      const signal = AbortSignal.timeout(TIME_OUT + content.size / SLOWEST);
      const response = await fetch(encodeURI(this.setting.Upload.url), { method: 'POST', body: form, signal });
      const { result } = (await response.json()) as { result?: UploadReply };
      return response.ok && result?.url ? { ok: true, data: result } : failure(0);
    } catch (error) {
      // A `SyntaxError` means that the reply isn't JSON. Otherwise, the connection was lost.
      return failure(error instanceof SyntaxError ? 0 : 3);
    }
  }

  /** Loads the encrypted configuration. If there is no reply, loads temporary credentials instead. */
  private async loadConfig(): Promise<Held | undefined> {
    const sealed = await this.api.businessQuiet<string>('/v1/oss/encrypt/config', 'tps_url');
    if (sealed.ok) return keep(open(sealed.data, this.setting.upload_key));
    if (sealed.refused) return undefined;
    const credentials = await this.api.businessQuiet<StorageConfig>('/v1/oss/sts', 'tps_url');
    return credentials.ok && credentials.data ? keep({ ...credentials.data, type: 2 }) : undefined;
  }
}

function open(text: string, key: string): StorageConfig | undefined {
  try {
    return JSON.parse(decryptDES(text, key)) as StorageConfig;
  } catch {
    return undefined;
  }
}

async function keep(config?: StorageConfig): Promise<Held | undefined> {
  const store = config && (await PROVIDERS[config.type]?.(config));
  if (!store) return undefined;
  const place = [config.type, config.Region, config.Bucket, config.huaweiEndPoint, config.huaweiBucketName].join();
  const until = Number(config.type) === 2 ? millisecondsOf(config.Expiration) : Date.now() + LIFETIME;
  return { store, place, until };
}
