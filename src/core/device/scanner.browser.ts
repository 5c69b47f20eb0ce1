/*
 * Searches the camera picture for a QR code, and at the same time waits for a text from `scans`;
 * whichever comes first is the result. Aborting `signal` stops the camera, removes the video and
 * ends the search. A found code doesn't do this, so the caller has to abort `signal` after a
 * result too.
 */
import { scans } from './browser-device';
import type { Scanner } from './scanner';

/** Reads codes with the browser's camera. Tests can pass the text of a code to `browserDevice.scan` instead. */
export class BrowserScanner implements Scanner {
  private camera?: MediaStreamTrack;

  scan({ preview, frontCamera, signal, noCamera }: Parameters<Scanner['scan']>[0]): Promise<string | null> {
    const detected = this.read(preview, frontCamera, signal).catch((error) => {
      console.debug(error);
      if (!signal.aborted) noCamera();
      // This promise stays pending, so a failed camera doesn't end the race, and a text from
      // `scans` can still win.
      return new Promise<never>(() => undefined);
    });
    return Promise.race([scans.next(signal), detected]);
  }

  light(on: boolean): void {
    // TypeScript's types lack `torch`.
    const constraints = { advanced: [{ torch: on } as MediaTrackConstraintSet] };
    // Does nothing until `read` has received a camera.
    this.camera?.applyConstraints(constraints).catch((error) => console.debug(error));
  }

  private async read(preview: HTMLElement, frontCamera: boolean, signal: AbortSignal): Promise<string | null> {
    const facingMode = frontCamera ? 'user' : 'environment';
    const stream = await navigator.mediaDevices.getUserMedia({ video: { facingMode } });
    const video = Object.assign(document.createElement('video'), { srcObject: stream, muted: true, playsInline: true });
    const stop = () => {
      stream.getTracks().forEach((track) => track.stop());
      video.remove();
    };
    signal.addEventListener('abort', stop);
    // If the signal was aborted while the browser was still opening the camera, the event came
    // before the listener, so `stop` has to be called here.
    if (signal.aborted) {
      stop();
      return null;
    }
    this.camera = stream.getVideoTracks()[0];
    preview.append(video);
    await video.play();

    const { BarcodeDetector, prepareZXingModule } = await import('barcode-detector/ponyfill');
    // Loads the reader's WebAssembly from the folder `wasm` next to the page.
    const locateFile = (file: string) => new URL(`wasm/${file}`, document.baseURI).href;
    void prepareZXingModule({ overrides: { locateFile } });
    const detector = new BarcodeDetector({ formats: ['qr_code'] });
    while (!signal.aborted) {
      const [code] = await detector.detect(video);
      if (code) return code.rawValue;
      // Gives the browser time for other work between two attempts.
      await new Promise((resolve) => setTimeout(resolve, 100));
    }
    return null;
  }
}
