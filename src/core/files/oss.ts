import OSS from 'ali-oss/dist/aliyun-oss-sdk.js';
import type { StorageConfig, StoreFile } from './storage';

/** Small enough to arrive in time if many files share a slow connection. */
const PART_SIZE = 256 * 1024;
const PARALLEL_PARTS = 2;
const TIMEOUT_MS = 300_000;

/** Returns the `StoreFile` of a storage with temporary credentials. */
export function ossStore(config: StorageConfig): StoreFile {
  return async (key, file, state, progress, signal) => {
    // Each upload has its own client, because `cancel` stops all uploads of a client.
    const client = new OSS({
      accessKeyId: config.AccessKeyID,
      accessKeySecret: config.AccessKeySecret,
      stsToken: config.SecurityToken,
      bucket: config.Bucket,
      region: config.Region,
      secure: true,
      timeout: TIMEOUT_MS,
    });
    signal?.addEventListener('abort', () => client.cancel());
    try {
      const { res } = await client.multipartUpload(key, file, {
        partSize: PART_SIZE,
        parallel: PARALLEL_PARTS,
        checkpoint: state.checkpoint,
        progress: async (share, checkpoint) => {
          state.checkpoint ??= checkpoint;
          progress?.(share);
        },
      });
      return res.requestUrls[0]!.split('?')[0]!;
    } catch (error) {
      const { name, status } = error as { name: string; status?: number };
      // Both mean that the storage no longer has the upload. If the user cancels it, the error is named "cancel".
      if (name === 'abort' || status === 404) state.checkpoint = undefined;
      // The client's error contains the signed request, which must not be logged.
      throw new Error(`the storage answered ${status}`);
    }
  };
}
