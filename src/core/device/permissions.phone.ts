import { Camera } from '@capacitor/camera';
import { Capacitor, registerPlugin, type PermissionState } from '@capacitor/core';
import { Filesystem } from '@capacitor/filesystem';
import { AndroidSettings, IOSSettings, NativeSettings } from 'capacitor-native-settings';
import { VoiceRecorder } from '@independo/capacitor-voice-recorder';
import { platform } from './device';
import type { PermissionName, Permissions } from './permissions';

/** On Android, every plugin has these methods, even if its types lack them. */
interface Plugin {
  checkPermissions(): Promise<States>;
  requestPermissions(options: { permissions: string[] }): Promise<States>;
}
type States = Record<string, PermissionState>;

/** A plugin from `tools/phone.ts`. Only Android 17 and later need it. */
const LOCAL_NETWORK = 'LocalNetwork';

/**
 * The plugin for each permission, and the name that the plugin uses for it. Plugins handle the differences between
 * Android versions.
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
    // On iPhones, `VoiceRecorder` has no `checkPermissions`, and Capacitor would never answer.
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
