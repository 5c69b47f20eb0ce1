import OSS from 'ali-oss/dist/aliyun-oss-sdk.js';
import type { StorageConfig, Store } from './storage';

/** Alibaba Cloud's object storage, with temporary credentials. */
export function ossStore(config: StorageConfig): Store {
  const client = new OSS({
    accessKeyId: config.AccessKeyID,
    accessKeySecret: config.AccessKeySecret,
    stsToken: config.SecurityToken,
    bucket: config.Bucket,
    region: config.Region,
    secure: true,
  });
  return async (key, file, progress) => {
    const { res } = await client.multipartUpload(key, file, { progress: async (share) => progress?.(share) });
    const [address] = res.requestUrls;
    if (res.status !== 200 || !address) throw new Error(`the storage answered ${res.status}`);
    return address.split('?')[0] ?? '';
  };
}
