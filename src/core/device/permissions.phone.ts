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

/** The plugin that `tools/phone.ts` adds for Android 17 and later. Earlier versions need no such permission. */
const LOCAL_NETWORK = 'LocalNetwork';

/**
 * The plugin that asks for each permission, and the plugin's own name for the permission. The plugins handle the
 * differences between Android versions.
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
    // On iPhones, the recorder's plugin lacks `checkPermissions`, and Capacitor never answers calls to missing methods.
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
