import OSS from 'ali-oss/dist/aliyun-oss-sdk.js';
import type { StorageConfig, Store } from './storage';

/** Small and few: a slow line brings each of them in time, also when many files go at once. */
const PART = 256 * 1024;
const AT_ONCE = 2;
const TIME_OUT = 300_000;

/** Alibaba Cloud's object storage, with temporary credentials. */
export function ossStore(config: StorageConfig): Store {
  return async (key, file, begun, progress, signal) => {
    // Each upload has a client of its own, since that can only cancel all.
    const client = new OSS({
      accessKeyId: config.AccessKeyID,
      accessKeySecret: config.AccessKeySecret,
      stsToken: config.SecurityToken,
      bucket: config.Bucket,
      region: config.Region,
      secure: true,
      timeout: TIME_OUT,
    });
    signal?.addEventListener('abort', () => client.cancel());
    try {
      const { res } = await client.multipartUpload(key, file, {
        partSize: PART,
        parallel: AT_ONCE,
        checkpoint: begun.checkpoint,
        progress: async (share, checkpoint) => {
          begun.checkpoint ??= checkpoint;
          progress?.(share);
        },
      });
      return res.requestUrls[0]!.split('?')[0]!;
    } catch (error) {
      const { name, status } = error as { name: string; status?: number };
      if (name === 'abort' || status === 404) begun.checkpoint = undefined;
      // The client's own error holds the signed request, which nobody may log.
      throw new Error(`the storage answered ${status}`);
    }
  };
}
