import { FileOpener } from '@capacitor-community/file-opener';
import { Capacitor } from '@capacitor/core';
import { FileTransfer } from '@capacitor/file-transfer';
import { Directory, Filesystem } from '@capacitor/filesystem';
import { platform } from './device';
import type { Files, Transfer } from './files';
import { TRANSFER_CODE, TransferError } from './transfer-errors';

/** Codes of `TransferError`, by the last four digits of the plugin's error codes. */
const ERRORS: Record<string, number> = {
  '0004': TRANSFER_CODE.badAddress, // bad parameters
  '0005': TRANSFER_CODE.badAddress,
  '0006': TRANSFER_CODE.noData, // no permission
  '0007': TRANSFER_CODE.noData,
  '0008': TRANSFER_CODE.noConnection,
  '0010': TRANSFER_CODE.noData, // an HTTP error
};

export class PhoneFiles implements Files {
  /** Names of failed or cancelled downloads whose files aren't deleted yet. */
  private readonly undeleted = new Set<string>();

  async fetch(address: string, name: string, { headers, progress, signal }: Transfer = {}) {
    // `URL` escapes characters that aren't escaped yet.
    const { href: url } = new URL(address, location.href);
    const listener =
      progress &&
      (await FileTransfer.addListener('progress', (status) => {
        if (status.url === url) progress(status.bytes, status.lengthComputable ? status.contentLength : 0);
      }));
    const path = await uriOf(name);
    // Fails if the folder exists.
    await Filesystem.mkdir({ ...locationOf(''), recursive: true }).catch(() => undefined);
    const transfer = FileTransfer.downloadFile({ url, path, headers, progress: !!progress });
    try {
      await Promise.race([transfer, aborted(signal)]);
    } catch (error) {
      // The plugin can't cancel a download, so the file is only deleted when the download ends.
      this.undeleted.add(name);
      const remove = () => this.remove(name);
      void transfer
        .then(remove, remove)
        .catch((error) => console.debug(error))
        .finally(() => this.undeleted.delete(name));
      if (error instanceof TransferError) throw error;
      throw new TransferError(ERRORS[`${(error as { code?: string }).code}`.slice(-4)]);
    } finally {
      await listener?.remove();
    }
  }

  async has(name: string): Promise<boolean> {
    return this.undeleted.has(name) || exists(name);
  }

  async read(name: string): Promise<Blob> {
    return (await fetch(Capacitor.convertFileSrc(await uriOf(name)))).blob();
  }

  async remove(name: string): Promise<void> {
    if (await exists(name)) await Filesystem.deleteFile(locationOf(name));
  }

  async open(name: string, contentType: string): Promise<void> {
    await FileOpener.open({ filePath: await uriOf(name), contentType });
  }
}

/** Android's file manager shows the folder "Download". Android forbids some characters in file names. */
function locationOf(name: string): { directory: Directory; path: string } {
  return platform === 'android'
    ? { directory: Directory.ExternalStorage, path: `Download/${name.replace(/[:*?"<>|]/g, '_')}` }
    : { directory: Directory.Documents, path: `download/${name}` };
}

function exists(name: string): Promise<boolean> {
  return Filesystem.stat(locationOf(name)).then(
    () => true,
    () => false,
  );
}

async function uriOf(name: string): Promise<string> {
  return (await Filesystem.getUri(locationOf(name))).uri;
}

function aborted(signal?: AbortSignal): Promise<never> {
  return new Promise((_, reject) => {
    const stop = () => reject(new TransferError(TRANSFER_CODE.cancelled));
    if (signal?.aborted) stop();
    signal?.addEventListener('abort', stop);
  });
}
