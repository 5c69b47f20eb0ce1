/*
 * Combines the device's clipboard with the toast, so that pages can copy with a single call.
 */
import { Injectable, inject } from '@angular/core';
import { CLIPBOARD } from '../device/clipboard';
import { UtilService } from './util.service';

@Injectable({ providedIn: 'root' })
export class ClipboardService {
  private readonly clipboard = inject(CLIPBOARD);
  private readonly util = inject(UtilService);

  /** Copies a text and shows a toast with the outcome. */
  async copyToClipboard(text: string): Promise<void> {
    // The second handler turns a failed write into a text, so callers don't get it as an error.
    const outcome = await (await this.clipboard()).write(text).then(
      () => '已复制',
      () => '复制失败',
    );
    this.util.presentToast(outcome);
  }
}
