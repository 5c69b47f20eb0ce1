import type { CapacitorConfig } from '@capacitor/cli';

/**
 * How the phone package is made of the built app. The web view asks the servers itself, so they have to allow its
 * origin: Capacitor's native requests would write addresses, which carry tokens, to the phone's log.
 */
const config: CapacitorConfig = {
  appId: 'app.quillon.campus',
  appName: '校园Quillon',
  webDir: 'dist/app',
  // A school's broadcast server speaks plain HTTP on the school's own network: a page under HTTPS could not ask it.
  server: { androidScheme: 'http', cleartext: true },
  // Dark text on the light pages, from the first moment, and still after the camera or a turn of the phone.
  plugins: { StatusBar: { style: 'LIGHT' }, SystemBars: { style: 'LIGHT' } },
};

export default config;
