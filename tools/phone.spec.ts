/*
 * Runs `phone.ts` on real Capacitor templates, unpacked into a temporary folder that each test
 * gets for itself. `syncTwice` prepares a project with some entries already in place, runs the
 * script twice and hands back the parsed file. The tests then check that file, and read other
 * files of the same project from disk, so `syncTwice` has to come first.
 */
import { execFileSync } from 'node:child_process';
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { JSDOM } from 'jsdom';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';

// Drawing the pictures takes long.
vi.setConfig({ testTimeout: 60_000 });

let folder: string;
beforeEach(() => void (folder = mkdtempSync(join(tmpdir(), 'phone-'))));
afterEach(() => rmSync(folder, { recursive: true }));

/**
 * Inserts `added` before the text `before` in a file of a new project. Runs `phone.ts` twice, and expects that the
 * second run doesn't change the file. Returns the file's root element.
 */
function syncTwice(platform: string, template: string, file: string, [before, added]: [string, string]): Element {
  // `tar -C` needs an existing folder.
  mkdirSync(join(folder, platform));
  // `resolve` uses the working directory of the test process, not the `cwd` given to the child, so
  // the archive is found although `tar` runs in the temporary folder.
  execFileSync('tar', ['xzf', resolve(`node_modules/@capacitor/cli/assets/${template}.tar.gz`), '-C', platform], {
    cwd: folder,
  });
  const path = join(folder, platform, file);
  // With a string as its pattern, `replace` changes just the first match.
  writeFileSync(path, readFileSync(path, 'utf8').replace(before, `${added}${before}`));
  // Each round reads the file right after its run, so `first` holds the state before the second
  // run.
  const [first, second] = [1, 2].map(() => {
    const env = { ...process.env, CAPACITOR_PLATFORM_NAME: platform };
    execFileSync('node', [resolve('tools/phone.ts')], { cwd: folder, env });
    return readFileSync(path, 'utf8');
  });
  expect(second).toBe(first);
  return new JSDOM(first!, { contentType: 'text/xml' }).window.document.documentElement;
}

/**
 * Counts lines, not occurrences: a line with the text twice counts once.
 */
function linesWith(text: string, file: string): number {
  const lines = readFileSync(join(folder, file), 'utf8').split('\n');
  return lines.filter((line) => line.includes(text)).length;
}

test('adds each entry to the Android project once, and keeps existing entries', () => {
  // Three traps for the script: a permission inside a comment doesn't count as present, one with
  // an extra attribute must not be added again, and an existing `queries` element must take the
  // new intent.
  const added = `<!-- <uses-permission android:name="android.permission.RECORD_AUDIO"/> -->
    <uses-permission android:name="android.permission.READ_EXTERNAL_STORAGE" android:maxSdkVersion="32"/>
    <queries><package android:name="app.school"/></queries>`;
  const manifest = syncTwice('android', 'android-template', 'app/src/main/AndroidManifest.xml', ['</manifest>', added]);
  // `*|` matches an attribute in any namespace, which the `android:` prefix requires.
  for (const selector of [
    'application[*|allowBackup="false"][*|icon]',
    'uses-permission[*|name="android.permission.RECORD_AUDIO"]',
    'uses-permission[*|name="android.permission.READ_EXTERNAL_STORAGE"][*|maxSdkVersion="32"]',
    'queries package',
    'queries intent category[*|name="android.intent.category.LAUNCHER"]',
  ]) {
    expect(manifest.querySelectorAll(selector), selector).toHaveLength(1);
  }
  const activity = 'android/app/src/main/java/com/getcapacitor/myapp/MainActivity.java';
  for (const text of ['registerPlugin(LocalNetwork.class)', 'class LocalNetwork ', 'super.onCreate(']) {
    expect(linesWith(text, activity), text).toBe(1);
  }
});

test('adds the app’s settings to the iOS project, and keeps existing entries', () => {
  // The dictionary exists but lacks `NSAllowsArbitraryLoads`, so the script has to extend it
  // rather than add a second one.
  const added = '<key>NSAppTransportSecurity</key><dict><key>NSExceptionDomains</key><dict/></dict>';
  const list = syncTwice('ios', 'ios-spm-template', 'App/App/Info.plist', ['<key>CFBundleName', added]);
  // Pairs keys at every depth with the element after them, so nested entries such as
  // `NSExceptionDomains` end up in the same flat object.
  const entries = [...list.querySelectorAll('key')].map((key) => [key.textContent, key.nextElementSibling!.outerHTML]);
  expect(Object.fromEntries(entries)).toMatchObject({
    CFBundleName: '<string>$(PRODUCT_NAME)</string>',
    NSCameraUsageDescription: expect.stringContaining('照片'),
    NSExceptionDomains: '<dict/>',
    NSAllowsArbitraryLoads: '<true/>',
    LSApplicationQueriesSchemes: '<array><string>tel</string></array>',
  });
  // The last number is the count of lines that contain the text after both runs, so a repeated
  // insertion would raise it.
  for (const [file, text, lines] of [
    ['App.xcodeproj/project.pbxproj', 'PrivacyInfo.xcprivacy', 4],
    ['App.xcodeproj/project.pbxproj', 'IPHONEOS_DEPLOYMENT_TARGET = 16.4;', 4],
    ['App/PrivacyInfo.xcprivacy', '<string>C617.1</string>', 1],
    ['App/CapacitorView.swift', ' MainFrameViewController()', 1],
    ['App/CapacitorView.swift', 'class MainFrameOnly:', 1],
  ] as const) {
    expect(linesWith(text, `ios/App/${file}`), text).toBe(lines);
  }
  const picture = readFileSync(join(folder, 'ios/App/App/Assets.xcassets/AppIcon.appiconset/AppIcon-512@2x.png'));
  // A PNG starts with 8 bytes of signature, then 4 of chunk length and 4 of chunk name. The width
  // therefore starts at byte 16, the height at 20, the bit depth is byte 24 and the colour type
  // byte 25.
  const width = picture.readUInt32BE(16);
  const colourType = picture[25];
  expect({ width, colourType }).toEqual({ width: 1024, colourType: 2 }); // 2 means no alpha channel
});
