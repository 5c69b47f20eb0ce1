import type { CapacitorBarcodeScannerOptions, CapacitorBarcodeScannerScanResult } from '@capacitor/barcode-scanner';
import { registerPlugin } from '@capacitor/core';
import type { Scanner } from './scanner';

/** Calls the native plugin directly, because its script would add a large reader for browsers. */
const Reader = registerPlugin<{
  scanBarcode(options: CapacitorBarcodeScannerOptions): Promise<CapacitorBarcodeScannerScanResult>;
}>('CapacitorBarcodeScanner');

const QR_CODE = 0;
const BACK = 1;
const FRONT = 2;
const ANY_ORIENTATION = 3;
const REFUSED = 'OS-PLUG-BARC-0007';

export class PhoneScanner implements Scanner {
  async scan({ frontCamera, noCamera }: Parameters<Scanner['scan']>[0]): Promise<string | null> {
    try {
      const { ScanResult } = await Reader.scanBarcode({
        hint: QR_CODE,
        cameraDirection: frontCamera ? FRONT : BACK,
        scanOrientation: ANY_ORIENTATION,
        scanInstructions: '将二维码放入框内，即可自动扫描',
        scanButton: false,
        scanText: ' ',
        cancelButtonAccessibilityLabel: '返回',
        torchButtonOnAccessibilityLabel: '关闭手电筒',
        torchButtonOffAccessibilityLabel: '打开手电筒',
      });
      return ScanResult || null;
    } catch (error) {
      // The plugin also throws an error if the user closes the reader.
      console.debug(error);
      if ((error as { code?: string }).code !== REFUSED) return null;
      noCamera();
      return new Promise<never>(() => undefined);
    }
  }

  light(): void {
    // The phone's reader has its own button for the light.
  }
}
