/*
 * Makes the web app believe that it runs inside a native Capacitor shell. A script that runs in
 * the page ahead of the app's own scripts puts a bridge on `window`, and each plugin call that
 * arrives there is logged and then answered from one table of handlers. The handlers share the
 * state of one imagined phone: permissions, files, stored keys and listeners. The test holds an
 * object whose methods reach into the page to read the log, change the user's answers or fire
 * events. A page load runs the script again, so this state starts afresh, while the preferences in
 * `localStorage` remain.
 */
import type { MediaResult } from '@capacitor/camera';
import type { Page } from '@playwright/test';

export interface NativeCall {
  /** The plugin and its method, such as "Camera.takePhoto". */
  call: string;
  options: Record<string, unknown>;
}

/**
 * Simulates an Android phone and its plugins. Must be called before the app starts. Each time the album opens, it
 * returns the next element of `albums`.
 */
export function simulateAndroid(page: Page, albums: Partial<MediaResult>[][] = []) {
  return installOn('android', page, albums);
}

/** Must be called before the app starts. */
export function simulateIphone(page: Page) {
  return installOn('ios', page, []);
}

async function installOn(platform: 'android' | 'ios', page: Page, albums: Partial<MediaResult>[][]) {
  // Playwright sends the source text of this function to the browser, so its body can't use
  // imports or variables of this module. What it needs must come in through the argument, which
  // has to be serializable.
  const install = ({ platform, albums }: { platform: string; albums: Partial<MediaResult>[][] }) => {
    type Options = Record<string, string>;
    const keys = new Map<string, string>();
    const files = new Map<string, Blob>();
    // On an iPhone, storage is granted from the start, so a download there never asks. A
    // permission that is missing from the map counts as "prompt".
    const permissions = new Map(platform === 'ios' ? [['storage', 'granted']] : []);
    const user = { refuses: false };
    const listeners = new Map<string, () => void>();
    const calls: NativeCall[] = [];
    const fileAt = (path = '') => {
      if (!files.has(`file:///${path}`)) throw new Error('no such file');
      return { uri: `file:///${path}` };
    };

    const stateOf = (name: string) => permissions.get(name) ?? 'prompt';
    /** Android asks the user until the second refusal, an iPhone only until the first. */
    const ask = (name: string) => {
      // A settled answer is returned without looking at the user's present mood. After "denied",
      // `refuse(false)` no longer helps.
      const known = stateOf(name);
      if (known === 'granted' || known === 'denied') return known;
      // With a user who refuses, Android goes from "prompt" to "prompt-with-rationale" and then to
      // "denied". An iPhone goes from "prompt" straight to "denied".
      const last = platform === 'ios' || known === 'prompt-with-rationale';
      permissions.set(name, !user.refuses ? 'granted' : last ? 'denied' : 'prompt-with-rationale');
      return stateOf(name);
    };
    // Asks the user itself if the permission is still open, so a photo, a scan or a download can
    // change the stored state even if the app never requested the permission. The code on the
    // error reaches the app with the rejected call.
    const requirePermission = (name: string, code: string) => {
      if (ask(name) !== 'granted') throw Object.assign(new Error('no permission'), { code });
    };

    const handlers: Record<string, (options: Options) => unknown> = {
      'Preferences.get': ({ key }) => ({ value: localStorage.getItem(`app.${key}`) }),
      'Preferences.set': ({ key, value = '' }) => localStorage.setItem(`app.${key}`, value),
      'SecureStorage.internalGetItem': ({ prefixedKey = '' }) => ({ data: keys.get(prefixedKey) ?? null }),
      'SecureStorage.internalSetItem': ({ prefixedKey = '', data = '' }) => void keys.set(prefixedKey, data),
      'SecureStorage.internalRemoveItem': ({ prefixedKey = '' }) => ({ success: keys.delete(prefixedKey) }),
      'App.getInfo': () => ({ version: '1.0.0' }),
      'SplashScreen.hide': () => undefined,
      'Keyboard.setAccessoryBarVisible': () => undefined,
      'StatusBar.setOverlaysWebView': () => undefined,
      'MobilePush.initialize': () => undefined,
      'MobilePush.requestPermissions': () => undefined,
      'MobilePush.getRegistrationId': () => ({ registrationId: 'phone' }),
      'Camera.checkPermissions': () => ({ camera: stateOf('camera') }),
      'Camera.requestPermissions': () => ({ camera: ask('camera') }),
      'Camera.takePhoto': () => {
        requirePermission('camera', 'OS-PLUG-CAMR-0003');
        return { uri: '/data/cache/IMG_1.jpg', webPath: '/storage/photo/东门.jpg', saved: false };
      },
      'Camera.recordVideo': () => ({
        uri: '/data/cache/VID_1.mp4',
        webPath: '/storage/clip/东门.mp4',
        metadata: { duration: 40 },
      }),
      'Camera.chooseFromGallery': () => ({ results: albums.shift() }),
      'CapacitorBarcodeScanner.scanBarcode': () => {
        requirePermission('camera', 'OS-PLUG-BARC-0007');
        return { ScanResult: 'A1' };
      },
      // The storage permission works as on Android 10 and older. Newer versions grant it without asking the user.
      'Filesystem.checkPermissions': () => ({ publicStorage: stateOf('storage') }),
      'Filesystem.requestPermissions': () => ({ publicStorage: ask('storage') }),
      'Filesystem.getUri': ({ path = '' }) => ({ uri: `file:///${path}` }),
      'Filesystem.mkdir': () => undefined,
      'Filesystem.stat': ({ path }) => fileAt(path),
      'Filesystem.deleteFile': ({ path }) => void files.delete(fileAt(path).uri),
      'FileTransfer.downloadFile': async ({ url = '', path = '' }) => {
        // The permission comes first, so a refusal sends no request.
        requirePermission('storage', 'OS-PLUG-FLTR-0006');
        const response = await fetch(url);
        // `fetch` also resolves for replies such as 404, which therefore have to be turned into an
        // error here.
        if (!response.ok) throw Object.assign(new Error('HTTP error'), { code: 'OS-PLUG-FLTR-0010' });
        // The key is the path exactly as given. It must be a full URI, as "Filesystem.getUri"
        // returns it, or `fileAt` won't find the file later.
        files.set(path, await response.blob());
        return { path };
      },
      ...(platform === 'android'
        ? {
            'VoiceRecorder.checkPermissions': () => ({ 'voice recording': stateOf('microphone') }),
            'VoiceRecorder.requestPermissions': () => ({ 'voice recording': ask('microphone') }),
            // The app registers this plugin only on Android 17 and later.
            'LocalNetwork.checkPermissions': () => ({ localNetwork: stateOf('localNetwork') }),
            'LocalNetwork.requestPermissions': () => ({ localNetwork: ask('localNetwork') }),
          }
        : // On an iPhone, the plugin doesn't have this method, and a call never resolves.
          { 'VoiceRecorder.checkPermissions': () => new Promise(() => undefined) }),
      'VoiceRecorder.hasAudioRecordingPermission': () => ({ value: stateOf('microphone') === 'granted' }),
      'VoiceRecorder.requestAudioRecordingPermission': () => ({ value: ask('microphone') === 'granted' }),
      'VoiceRecorder.startRecording': () => ({ value: true }),
      'VoiceRecorder.pauseRecording': () => ({ value: true }),
      'VoiceRecorder.stopRecording': () => {
        const uri = 'file:///recording.aac';
        // Stored under the URI that the app receives, so that `convertFileSrc` can turn this URI
        // into playable content.
        files.set(uri, new Blob(['spoken']));
        return { value: { uri, msDuration: 3000 } };
      },
      'NativeSettings.open': () => ({ status: true }),
      'FileOpener.open': ({ filePath = '' }) => void fileAt(filePath.slice('file:///'.length)),
    };

    // Plugin names are derived from the handlers: "Camera.takePhoto" and "Camera.recordVideo"
    // announce "Camera" once. A new handler is therefore enough to make its plugin and method
    // known to the app.
    const names = [...new Set(Object.keys(handlers).map((call) => call.split('.')[0]))];
    // Capacitor sends methods whose `rtype` is "promise" to `nativePromise` and those without one
    // to `nativeCallback`. That is why `addListener` has none.
    const methodsOf = (plugin?: string) => [
      { name: 'addListener' },
      { name: 'removeListener', rtype: 'promise' },
      ...Object.keys(handlers)
        .filter((call) => call.startsWith(`${plugin}.`))
        .map((call) => ({ name: call.split('.')[1], rtype: 'promise' })),
    ];
    Object.assign(window, {
      nativeCalls: calls,
      nativeUser: user,
      // Does nothing if the app hasn't registered a listener for the event. The listener is called
      // without data.
      nativeEvent: (event: string) => listeners.get(event)?.(),
      ...(platform === 'ios' ? { webkit: { messageHandlers: { bridge: {} } } } : { androidBridge: {} }),
      Capacitor: {
        isNativePlatform: () => true,
        getPlatform: () => platform,
        PluginHeaders: names.map((name) => ({ name, methods: methodsOf(name) })),
        // Being async, it turns an error thrown by a handler into a rejected promise, as the app
        // expects from a plugin.
        nativePromise: async (plugin: string, method: string, options: Options = {}) => {
          // Logged before the handler runs, so calls that fail or never resolve are in the log,
          // too.
          calls.push({ call: `${plugin}.${method}`, options });
          return handlers[`${plugin}.${method}`]?.(options);
        },
        nativeCallback: async (plugin: string, _: string, { eventName }: Options, listener: () => void) => {
          // There is one listener for each event, under a key such as "App.backButton". A later
          // registration replaces the earlier one.
          listeners.set(`${plugin}.${eventName}`, listener);
          return 'listener';
        },
        // An unknown path gives the address of an empty file instead of an error.
        convertFileSrc: (path: string) => URL.createObjectURL(files.get(path) ?? new Blob()),
      },
    });
  };
  await page.addInitScript(install, { platform, albums });
  return {
    // Returns a copy of the log as it is at this moment, so a test has to ask again after further
    // calls.
    calls: () => page.evaluate(() => (window as unknown as { nativeCalls: NativeCall[] }).nativeCalls),
    /** Makes the user refuse all permissions from now on, or grant them again. */
    refuse: (refuses = true) =>
      page.evaluate((refuses) => {
        (window as unknown as { nativeUser: { refuses: boolean } }).nativeUser.refuses = refuses;
      }, refuses),
    /** Fires an event of a plugin, such as "VoiceRecorder.voiceRecordingInterrupted". */
    fireEvent: (event: string) =>
      page.evaluate((name) => (window as unknown as { nativeEvent(event: string): void }).nativeEvent(name), event),
  };
}
