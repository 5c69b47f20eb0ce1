import OSS from 'ali-oss/dist/aliyun-oss-sdk.js';
import type { StorageConfig, Store } from './storage';

/** Few small parts at once, so that each arrives in time even if a slow connection sends many files. */
const PART = 256 * 1024;
const AT_ONCE = 2;
const TIME_OUT = 300_000;

/** Alibaba Cloud's object storage, with temporary credentials. */
export function ossStore(config: StorageConfig): Store {
  return async (key, file, begun, progress, signal) => {
    // Each upload has its own client, because a client can only cancel all of its uploads.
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
      // The client's error contains the signed request, which must not be logged.
      throw new Error(`the storage answered ${status}`);
    }
  };
}
