import { Injectable, inject } from '@angular/core';
import { errCode } from '../device/transfer-errors';
import { ApiService, type Reply } from '../requests/api.service';
import { decryptDES } from '../requests/cipher';
import { SettingService } from '../setting.service';
import { millisecondsOf } from '../texts/times';
import { objectKey, type Begun, type Bring, type Progress, type StorageConfig, type Store } from './storage';

/** The upload service's answer to a voice note or another single file. */
export interface UploadReply {
  url: string;
  fileSize?: number;
  mediaDuration?: string | number;
}

interface Held {
  store: Store;
  /** Which storage it is, and its bucket. */
  place: string;
  until: number;
}

/** How long a configuration holds that names no end of its own. */
const LIFETIME = 300_000;
/** Voice notes and the like are small: after two minutes the connection is gone. A long recording takes longer. */
const TIME_OUT = 120_000;
const SLOWEST = 20; // bytes in a millisecond

/** Each provider's client is loaded with the first file that goes there. */
const PROVIDERS: Record<string, (config: StorageConfig) => Promise<Store>> = {
  2: async (config) => (await import('./oss')).ossStore(config),
  4: async (config) => (await import('./obs')).obsStore(config),
};

/** Brings files to the servers. Forms then send the addresses. */
@Injectable({ providedIn: 'root' })
export class UploadService {
  private readonly api = inject(ApiService);
  private readonly setting = inject(SettingService);
  private held?: Held;

  /**
   * Stores one file without a word to the user, for whoever shows how it goes. A call fails when the file didn't arrive;
   * the next one goes on from there.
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
        // It may be the wrong place: the next try asks again where files go.
        this.held = undefined;
        // The storage has forgotten the upload, or the credentials have lapsed in its middle: no fault of the line.
        const stale = (resumes && !begun.checkpoint) || held.until <= Date.now();
        if (first && stale) return bring(progress, signal, false);
        throw error;
      }
    };
    return bring;
  }

  /** The storage that takes uploads now; nothing when the platform names none that can be reached. */
  async loadOss(): Promise<Held | undefined> {
    if (!this.held || !(this.held.until > Date.now())) {
      this.held = await this.loadConfig().catch(() => undefined);
    }
    return this.held;
  }

  /** Sends a voice note or the like. A failure's `status` is the code of the transfer's error, if it has one. */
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
      // An answer that is no JSON; otherwise the connection was lost.
      return failure(error instanceof SyntaxError ? 0 : 3);
    }
  }

  /** The enciphered configuration; only when nobody answers, the temporary credentials. */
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
