import { Camera } from '@capacitor/camera';
import { Capacitor, registerPlugin, type PermissionState } from '@capacitor/core';
import { Filesystem } from '@capacitor/filesystem';
import { AndroidSettings, IOSSettings, NativeSettings } from 'capacitor-native-settings';
import { VoiceRecorder } from '@independo/capacitor-voice-recorder';
import { platform } from './device';
import type { PermissionName, Permissions } from './permissions';

/** On Android, every plugin has these two methods, even if they are missing in its types. */
interface Plugin {
  checkPermissions(): Promise<States>;
  requestPermissions(options: { permissions: string[] }): Promise<States>;
}
type States = Record<string, PermissionState>;

/**
 * `tools/phone.ts` adds this plugin to the Android package. It is missing on older phones, which don't have this
 * permission.
 */
const LOCAL_NETWORK = 'LocalNetwork';

/**
 * Each plugin requests its own permission: newer versions of Android need fewer permissions, and the plugins handle the
 * differences.
 */
const PLUGINS: Record<PermissionName, { plugin: object; key: string }> = {
  camera: { plugin: Camera, key: 'camera' },
  microphone: { plugin: VoiceRecorder, key: 'voice recording' },
  storage: { plugin: Filesystem, key: 'publicStorage' },
  localNetwork: { plugin: registerPlugin(LOCAL_NETWORK), key: 'localNetwork' },
};

export class PhonePermissions implements Permissions {
  async state(name: PermissionName): Promise<PermissionState> {
    if (name === 'localNetwork' && !Capacitor.isPluginAvailable(LOCAL_NETWORK)) return 'granted';
    // On an iPhone, the recorder's plugin lacks this method, and Capacitor never answers such a call.
    if (name === 'microphone' && platform === 'ios') return 'prompt';
    const { plugin, key } = PLUGINS[name];
    return (await (plugin as Plugin).checkPermissions())[key] ?? 'prompt';
  }

  async ask(name: PermissionName): Promise<PermissionState> {
    const { plugin, key } = PLUGINS[name];
    return (await (plugin as Plugin).requestPermissions({ permissions: [key] }))[key] ?? 'prompt';
  }

  async openSettings(page: 'settings' | 'application_details'): Promise<void> {
    const optionAndroid = page === 'settings' ? AndroidSettings.Settings : AndroidSettings.ApplicationDetails;
    await NativeSettings.open({ optionAndroid, optionIOS: IOSSettings.App });
  }
}
