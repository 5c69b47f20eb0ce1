import type { Files, Transfer } from './files';
import { TRANSFER_CODE, TransferError } from './transfer-errors';

/** Keeps downloaded files in the browser's private file system. */
export class BrowserFiles implements Files {
  async fetch(address: string, name: string, { headers, progress, signal }: Transfer = {}) {
    try {
      const response = await fetch(address, { headers, signal });
      if (!response.ok || !response.body) throw new TransferError(TRANSFER_CODE.noData);
      const total = Number(response.headers.get('Content-Length'));
      let loaded = 0;
      const counted = new TransformStream<Uint8Array, Uint8Array>({
        transform(chunk, next) {
          progress?.((loaded += chunk.length), total);
          next.enqueue(chunk);
        },
      });
      const file = await (await downloads()).getFileHandle(name, { create: true });
      await response.body.pipeThrough(counted).pipeTo(await file.createWritable(), { signal });
    } catch (error) {
      await this.remove(name);
      if (signal?.aborted) throw new TransferError(TRANSFER_CODE.cancelled);
      throw error instanceof TransferError ? error : new TransferError(TRANSFER_CODE.noConnection);
    }
  }

  async has(name: string): Promise<boolean> {
    return (await downloads()).getFileHandle(name).then(
      () => true,
      () => false,
    );
  }

  async read(name: string): Promise<Blob> {
    return (await (await downloads()).getFileHandle(name)).getFile();
  }

  async remove(name: string): Promise<void> {
    if (await this.has(name)) await (await downloads()).removeEntry(name);
  }

  async open(name: string, type: string): Promise<void> {
    const address = URL.createObjectURL(new Blob([await this.read(name)], { type }));
    const link = Object.assign(document.createElement('a'), { href: address, target: '_blank' });
    // Files that the browser can't show are downloaded under their own name.
    if (!/^(image|audio|video|text)\/|\/pdf$/.test(type)) link.download = name;
    link.click();
    setTimeout(() => URL.revokeObjectURL(address), 60_000);
  }
}

async function downloads(): Promise<FileSystemDirectoryHandle> {
  return (await navigator.storage.getDirectory()).getDirectoryHandle('download', { create: true });
}
