// Adds the app's settings and pictures to the native projects, and keeps other settings. Capacitor runs this after
// `cap add` and `cap sync`.
import { existsSync, globSync, readFileSync, writeFileSync } from 'node:fs';
import { JSDOM } from 'jsdom';
import { drawPictures } from './phone-pictures.ts';

const PERMISSIONS = [
  // Without this permission, the web view reports every phone as online.
  'ACCESS_NETWORK_STATE',
  'ACCESS_LOCAL_NETWORK',
  'RECORD_AUDIO',
  // Capacitor's web view also needs this for the microphone.
  'MODIFY_AUDIO_SETTINGS',
  'POST_NOTIFICATIONS',
  'REQUEST_INSTALL_PACKAGES',
  'READ_EXTERNAL_STORAGE',
  'WRITE_EXTERNAL_STORAGE',
].map((name) => `android.permission.${name}`);

const LAUNCHABLE_APPS = `<intent>
            <action android:name="android.intent.action.MAIN"/>
            <category android:name="android.intent.category.LAUNCHER"/>
        </intent>`;

/**
 * Through this plugin, Capacitor can ask for the permission to use the local network. Android versions before 17 (SDK
 * 37) neither need nor grant this permission.
 */
const LOCAL_NETWORK = `
    {
        if (android.os.Build.VERSION.SDK_INT >= 37) registerPlugin(LocalNetwork.class);
    }

    @com.getcapacitor.annotation.CapacitorPlugin(
        name = "LocalNetwork",
        permissions = @com.getcapacitor.annotation.Permission(
            alias = "localNetwork",
            strings = "android.permission.ACCESS_LOCAL_NETWORK"
        )
    )
    public static class LocalNetwork extends com.getcapacitor.Plugin {}
`;

const APPLICATION = {
  // Without this, Android 10 refuses to store downloads.
  requestLegacyExternalStorage: 'true',
  // A restored backup would contain the stored tokens, but not their key.
  allowBackup: 'false',
  dataExtractionRules: '@xml/data_extraction_rules',
};

const EXCLUDE_ALL = ['root', 'file', 'database', 'sharedpref', 'external']
  .map((domain) => `<exclude domain="${domain}" path="."/>`)
  .join('');
const DATA_EXTRACTION_RULES = `<?xml version="1.0" encoding="utf-8"?>
<data-extraction-rules>
    <cloud-backup>${EXCLUDE_ALL}</cloud-backup>
    <device-transfer>${EXCLUDE_ALL}</device-transfer>
</data-extraction-rules>
`;

const START_SCREEN = {
  windowSplashScreenBackground: '@android:color/white',
  windowSplashScreenAnimatedIcon: '@mipmap/ic_launcher_foreground',
  'android:windowLightStatusBar': 'true',
};

const IPHONE_TEXTS = {
  // The language of system dialogs, such as the camera and the album.
  CFBundleDevelopmentRegion: 'zh-Hans',
  // The app has no dark mode.
  UIUserInterfaceStyle: 'Light',
  // iOS ends an app that asks for one of these permissions without a reason.
  NSCameraUsageDescription: '用于拍摄现场照片和视频、扫描二维码',
  NSMicrophoneUsageDescription: '用于录制语音说明和视频的声音',
  NSPhotoLibraryUsageDescription: '用于从相册选取照片和视频',
  NSPhotoLibraryAddUsageDescription: '用于把二维码图片保存到相册',
  NSLocalNetworkUsageDescription: '用于连接学校的广播服务器',
};

/** Apple demands a reason for the use of these APIs. The values are Apple's codes for the plugins' reasons. */
const PRIVACY = {
  NSPrivacyAccessedAPICategoryUserDefaults: 'CA92.1',
  NSPrivacyAccessedAPICategoryFileTimestamp: 'C617.1',
};

/** Swift classes for the iPhone project. Without them, Capacitor accepts native calls from every frame. */
const MAIN_FRAME_ONLY = `
import WebKit

/// Accepts native calls only from the app itself, not from web pages in its frames.
class MainFrameViewController: CAPBridgeViewController {
    override func capacitorDidLoad() {
        guard let handler = (bridge as? CapacitorBridge)?.webViewDelegationHandler else { return }
        handler.contentController.removeScriptMessageHandler(forName: "bridge")
        handler.contentController.add(MainFrameOnly(handler), name: "bridge")
    }
}

class MainFrameOnly: NSObject, WKScriptMessageHandler {
    private let handler: WKScriptMessageHandler

    init(_ handler: WKScriptMessageHandler) {
        self.handler = handler
    }

    func userContentController(_ controller: WKUserContentController, didReceive message: WKScriptMessage) {
        if message.frameInfo.isMainFrame {
            handler.userContentController(controller, didReceive: message)
        }
    }
}
`;

// Capacitor also runs this script for "web", which has no native project.
const platform = process.env['CAPACITOR_PLATFORM_NAME'];

if (platform === 'android') {
  const main = 'android/app/src/main';
  edit(`${main}/AndroidManifest.xml`, (manifest) => {
    for (const name of PERMISSIONS) {
      findOrAdd(manifest, `uses-permission[*|name="${name}"]`, `<uses-permission android:name="${name}"/>`);
    }
    // Without this, the app can't find and open other apps.
    const queries = findOrAdd(manifest, 'queries', '<queries></queries>');
    findOrAdd(queries, 'category[*|name="android.intent.category.LAUNCHER"]', LAUNCHABLE_APPS);
    const application = find(manifest, 'application');
    for (const [name, value] of Object.entries(APPLICATION)) {
      application.setAttributeNS(manifest.lookupNamespaceURI('android'), `android:${name}`, value);
    }
  });
  // The path contains the app's id.
  const [activity = 'MainActivity.java'] = globSync(`${main}/java/**/MainActivity.java`);
  changeOnce(activity, 'class LocalNetwork ', (code) =>
    code.replace(/(class MainActivity[^{]*\{)\n?/, `$1${LOCAL_NETWORK}`),
  );
  writeFileSync(`${main}/res/xml/data_extraction_rules.xml`, DATA_EXTRACTION_RULES);
  edit(`${main}/res/values/styles.xml`, (styles) => {
    // The dark text in the status bar needs a light background, even on phones in dark mode.
    find(styles, '[name="AppTheme.NoActionBar"]').setAttribute('parent', 'Theme.AppCompat.Light.NoActionBar');
    const start = find(styles, '[name="AppTheme.NoActionBarLaunch"]');
    // Capacitor's background picture would be stretched to the shape of the screen.
    start.querySelector('[name="android:background"]')?.remove();
    for (const [name, value] of Object.entries(START_SCREEN)) {
      findOrAdd(start, `[name="${name}"]`, `<item name="${name}"></item>`).textContent = value;
    }
  });
  await drawPictures(`${main}/res`);
}

if (platform === 'ios') {
  edit('ios/App/App/Info.plist', (list) => {
    const entries = find(list, 'dict');
    for (const [key, text] of Object.entries(IPHONE_TEXTS)) valueOf(entries, key, 'string').textContent = text;
    // The broadcast servers in schools use plain HTTP.
    const transport = valueOf(entries, 'NSAppTransportSecurity', 'dict');
    valueOf(transport, 'NSAllowsArbitraryLoads', 'true');
    // Lets the app check whether the device has a dialler.
    const schemes = valueOf(entries, 'LSApplicationQueriesSchemes', 'array');
    const known = [...schemes.children].some(({ textContent }) => textContent === 'tel');
    if (!known) schemes.insertAdjacentHTML('beforeend', '<string>tel</string>');
  });
  const manifest = 'ios/App/App/PrivacyInfo.xcprivacy';
  if (!existsSync(manifest)) writeFileSync(manifest, '<plist version="1.0"><dict></dict></plist>');
  edit(manifest, (list) => {
    const types = valueOf(find(list, 'dict'), 'NSPrivacyAccessedAPITypes', 'array');
    for (const [type, reason] of Object.entries(PRIVACY)) {
      if (types.textContent.includes(type)) continue;
      types.insertAdjacentHTML('beforeend', '    <dict></dict>\n');
      valueOf(types.lastElementChild!, 'NSPrivacyAccessedAPIType', 'string').textContent = type;
      valueOf(types.lastElementChild!, 'NSPrivacyAccessedAPITypeReasons', 'array').innerHTML =
        `<string>${reason}</string>`;
    }
  });
  const xcode = 'ios/App/App.xcodeproj/project.pbxproj';
  // The app's database needs iOS 16.4.
  rewrite(xcode, (text) => text.replaceAll('IPHONEOS_DEPLOYMENT_TARGET = 16.0;', 'IPHONEOS_DEPLOYMENT_TARGET = 16.4;'));
  changeOnce(xcode, 'PrivacyInfo.xcprivacy', (project) =>
    // Repeats each line about `config.xml` for the new file, with another id.
    project.replace(/.*config\.xml.*\n/g, (line) => {
      return line + line.replaceAll('config.xml', 'PrivacyInfo.xcprivacy').replaceAll('2FAD976', '2FAD986');
    }),
  );
  changeOnce('ios/App/App/CapacitorView.swift', 'MainFrameViewController()', (view) => {
    return view.replace('CAPBridgeViewController()', 'MainFrameViewController()') + MAIN_FRAME_ONLY;
  });
  await drawPictures('ios/App/App/Assets.xcassets');
}

function edit(path: string, change: (root: Element) => void): void {
  const file = new JSDOM(readFileSync(path, 'utf8'), { contentType: 'text/xml' });
  change(file.window.document.documentElement);
  writeFileSync(path, `<?xml version="1.0" encoding="utf-8"?>\n${file.serialize()}\n`);
}

function rewrite(path: string, change: (text: string) => string): void {
  writeFileSync(path, change(readFileSync(path, 'utf8')));
}

function changeOnce(path: string, mark: string, change: (text: string) => string): void {
  rewrite(path, (text) => {
    if (text.includes(mark)) return text;
    const changed = change(text);
    if (!changed.includes(mark)) throw new Error(`Capacitor's project has changed: no place for ${mark} in ${path}`);
    return changed;
  });
}

function find(parent: Element, selector: string): Element {
  const found = parent.querySelector(selector);
  if (!found) throw new Error(`Capacitor's project has changed: no ${selector} in its ${parent.tagName}`);
  return found;
}

function findOrAdd(parent: Element, selector: string, xml: string): Element {
  if (!parent.querySelector(selector)) parent.insertAdjacentHTML('beforeend', `    ${xml}\n`);
  return find(parent, selector);
}

/** Returns the value after a key in a property list. Adds both if they are missing. */
function valueOf(entries: Element, key: string, type: string): Element {
  const keyOf = () => [...entries.children].find((one) => one.tagName === 'key' && one.textContent === key);
  if (!keyOf()) entries.insertAdjacentHTML('beforeend', `    <key>${key}</key><${type}></${type}>\n`);
  return keyOf()!.nextElementSibling!;
}
