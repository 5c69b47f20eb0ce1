import { Camera } from '@capacitor/camera';
import { Capacitor, registerPlugin, type PermissionState } from '@capacitor/core';
import { Filesystem } from '@capacitor/filesystem';
import { AndroidSettings, IOSSettings, NativeSettings } from 'capacitor-native-settings';
import { VoiceRecorder } from '@independo/capacitor-voice-recorder';
import type { PermissionName, Permissions } from './permissions';

type Answer = () => Promise<{ localNetwork: PermissionState }>;

/** `tools/phone.ts` adds this plugin to the Android package. Only phones that know the permission have it. */
const LocalNetwork = registerPlugin<{ checkPermissions: Answer; requestPermissions: Answer }>('LocalNetwork');

/** Each plugin knows which permission its own work needs on this version of the system: the newer ones need less. */
const PLUGINS: Record<PermissionName, Pick<Permissions, 'held' | 'ask'>> = {
  camera: {
    held: async () => (await Camera.checkPermissions()).camera === 'granted',
    ask: async () => (await Camera.requestPermissions({ permissions: ['camera'] })).camera === 'granted',
  },
  microphone: {
    held: async () => (await VoiceRecorder.hasAudioRecordingPermission()).value,
    ask: async () => (await VoiceRecorder.requestAudioRecordingPermission()).value,
  },
  storage: {
    held: async () => (await Filesystem.checkPermissions()).publicStorage === 'granted',
    ask: async () => (await Filesystem.requestPermissions()).publicStorage === 'granted',
  },
  localNetwork: {
    held: async () =>
      !Capacitor.isPluginAvailable('LocalNetwork') ||
      (await LocalNetwork.checkPermissions()).localNetwork === 'granted',
    ask: async () => (await LocalNetwork.requestPermissions()).localNetwork === 'granted',
  },
};

export class PhonePermissions implements Permissions {
  held(name: PermissionName): Promise<boolean> {
    return PLUGINS[name].held(name);
  }

  ask(name: PermissionName): Promise<boolean> {
    return PLUGINS[name].ask(name);
  }

  async openSettings(page: 'settings' | 'application_details'): Promise<void> {
    const optionAndroid = page === 'settings' ? AndroidSettings.Settings : AndroidSettings.ApplicationDetails;
    await NativeSettings.open({ optionAndroid, optionIOS: IOSSettings.App });
  }
}
