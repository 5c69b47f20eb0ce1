import type { CapacitorConfig } from '@capacitor/cli';

/**
 * Settings of the phone package. The web view sends requests itself, because Capacitor's native requests would write
 * addresses, which contain tokens, to the phone's log. So all services must allow the origin of the web view.
 */
const config: CapacitorConfig = {
  appId: 'app.quillon.campus',
  appName: '校园Quillon',
  webDir: 'dist/app',
  // The broadcast servers in schools use plain HTTP, and a page that was loaded over HTTPS can't send requests to them.
  server: { androidScheme: 'http', cleartext: true },
  // `LIGHT` means dark text in the status bar. Set here, the style applies from the start of the app, and is kept when
  // the camera closes or the phone is rotated.
  plugins: { StatusBar: { style: 'LIGHT' }, SystemBars: { style: 'LIGHT' } },
};

export default config;
