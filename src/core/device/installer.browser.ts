/*
 * Streams the package into memory while it reports the loaded share, then hands the finished blob
 * to the browser as a download. `fetch` has to succeed before `install`, which returns false as
 * long as no blob is kept.
 */
import { PACKAGE, type Installer } from './installer';

/** Saves the package as a download, because browsers can't install it. */
export class BrowserInstaller implements Installer {
  private file?: Blob;

  async fetch(address: string, progress: (part: number) => void): Promise<void> {
    const response = await fetch(address);
    if (!response.ok || !response.body) throw new Error(`package answered ${response.status}`);
    const total = Number(response.headers.get('Content-Length'));
    const parts: Uint8Array<ArrayBuffer>[] = [];
    let loaded = 0;
    for (const reader = response.body.getReader(); ;) {
      const { value } = await reader.read();
      if (!value) break;
      parts.push(value);
      loaded += value.length;
      // Without a Content-Length header, `total` is `Number(null)`, which is 0. Progress is then
      // not reported, because dividing by 0 would give Infinity.
      if (total) progress(loaded / total);
    }
    this.file = new Blob(parts, { type: PACKAGE.type });
  }

  async install(): Promise<boolean> {
    if (!this.file) return false;
    const link = Object.assign(document.createElement('a'), {
      href: URL.createObjectURL(this.file),
      download: PACKAGE.name,
    });
    link.click();
    URL.revokeObjectURL(link.href);
    return true;
  }
}
