import ObsClient from 'esdk-obs-browserjs';
import { getFileMimeType, getFileType } from '../device/media-kinds';
import type { StorageConfig, StoreFile } from './storage';

const PART_SIZE = 9 * 1024 * 1024;
/** Long enough even if six parts share a slow connection. Browsers send at most six parallel requests to a server. */
const TIMEOUT_SECONDS = 900;

/** Returns the `StoreFile` of a storage with fixed credentials. */
export function obsStore(config: StorageConfig): StoreFile {
  const client = new ObsClient({
    access_key_id: config.huaweiAccessKey,
    secret_access_key: config.huaweiSecretKey,
    server: config.huaweiEndPoint,
    timeout: TIMEOUT_SECONDS,
  });
  return (key, file, state, progress, signal) =>
    new Promise((resolve, reject) =>
      client.uploadFile(
        {
          Bucket: config.huaweiBucketName,
          Key: key,
          SourceFile: file,
          PartSize: PART_SIZE,
          // The client doesn't recognize suffixes in capitals.
          ContentType: getFileMimeType(getFileType(key)),
          UploadCheckpoint: state.checkpoint,
          ProgressCallback: (sent, total) => progress?.(sent / total),
          ResumeCallback: (upload, checkpoint) => {
            state.checkpoint = checkpoint;
            if (signal?.aborted) upload.cancel();
            else signal?.addEventListener('abort', () => upload.cancel());
          },
          // The client deletes refused uploads, so they can't be continued.
          EventCallback: (event) => {
            if (event.endsWith('Aborted')) state.checkpoint = undefined;
          },
        },
        (error, answer) => {
          const status = answer?.CommonMsg.Status ?? 0;
          // The client's error contains the signed request, which must not be logged.
          if (error || !status || status >= 300) return reject(new Error(`the storage answered ${status}`));
          resolve(`${config.huaweiDomain}/${key.split('/').map(encodeURIComponent).join('/')}`);
        },
      ),
    );
}
