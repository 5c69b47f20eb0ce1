/*
 * Downloads the package to a fixed place in the app's data directory and opens it from there. Both
 * methods use `FILE`, so `install` depends only on the stored file and not on a `fetch` by the
 * same object.
 */
import { FileOpener } from '@capacitor-community/file-opener';
import { FileTransfer } from '@capacitor/file-transfer';
import { Directory, Filesystem } from '@capacitor/filesystem';
import { PACKAGE, type Installer } from './installer';

const FILE = { path: PACKAGE.name, directory: Directory.Data };

export class PhoneInstaller implements Installer {
  async fetch(address: string, progress: (part: number) => void): Promise<void> {
    const { uri } = await Filesystem.getUri(FILE);
    const listener = await FileTransfer.addListener('progress', ({ url, bytes, contentLength }) => {
      // Skips events of other transfers, and events without a known length.
      if (url === address && contentLength > 0) progress(bytes / contentLength);
    });
    try {
      await FileTransfer.downloadFile({ url: address, path: uri, progress: true });
    } finally {
      await listener.remove();
    }
  }

  async install(): Promise<boolean> {
    const file = await Filesystem.stat(FILE).catch(() => undefined);
    if (!file) return false;
    // A failure is only logged: true means that a package was there, not that it was installed.
    await FileOpener.open({ filePath: file.uri, contentType: PACKAGE.type }).catch((error) => console.debug(error));
    return true;
  }
}
