import type { CapacitorConfig } from '@capacitor/cli';

/**
 * Settings of the phone package. The web view sends requests itself, so all services must allow its origin. Capacitor's
 * native requests would write addresses, which contain tokens, to the phone's log.
 */
const config: CapacitorConfig = {
  appId: 'app.quillon.campus',
  appName: '校园Quillon',
  webDir: 'dist/app',
  // The broadcast servers in schools use plain HTTP, and a page that was loaded over HTTPS can't send requests to them.
  server: { androidScheme: 'http', cleartext: true },
  // `LIGHT` means dark text in the status bar. Set here, the style applies from the start of the app, and survives the
  // camera and a rotation.
  plugins: { StatusBar: { style: 'LIGHT' }, SystemBars: { style: 'LIGHT' } },
};

export default config;
