import {
  CapacitorBarcodeScanner,
  CapacitorBarcodeScannerCameraDirection as Direction,
  CapacitorBarcodeScannerTypeHint as Codes,
} from '@capacitor/barcode-scanner';
import type { Scanner } from './scanner';

export class PhoneScanner implements Scanner {
  async scan({ frontCamera }: { frontCamera: boolean }): Promise<string | null> {
    try {
      const { ScanResult } = await CapacitorBarcodeScanner.scanBarcode({
        hint: Codes.QR_CODE,
        cameraDirection: frontCamera ? Direction.FRONT : Direction.BACK,
        scanInstructions: '将二维码放入框内，即可自动扫描',
        cancelButtonAccessibilityLabel: '返回',
        torchButtonOnAccessibilityLabel: '关闭手电筒',
        torchButtonOffAccessibilityLabel: '打开手电筒',
      });
      return ScanResult || null;
    } catch (error) {
      // Closing the reader counts as a failure there, as does a camera that the user has refused.
      console.debug(error);
      return null;
    }
  }

  light(): void {
    // The phone's reader has a button for its lamp.
  }
}
