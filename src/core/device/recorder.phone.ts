import { Capacitor } from '@capacitor/core';
import { Directory, Filesystem } from '@capacitor/filesystem';
import { VoiceRecorder } from '@independo/capacitor-voice-recorder';
import type { Recorder, Recording } from './recorder';

export class PhoneRecorder implements Recorder {
  private interrupted?: () => void;

  constructor() {
    void VoiceRecorder.addListener('voiceRecordingInterrupted', () => this.interrupted?.());
  }

  async start(interrupted: () => void): Promise<void> {
    // iPhones ask the user here. On Android, `PermissionService` has already asked.
    const { value } = await VoiceRecorder.requestAudioRecordingPermission();
    if (!value) throw new Error('no microphone');
    this.interrupted = interrupted;
    // Records into a file, because an hour of sound is too large for Capacitor to pass from the plugin to the app.
    await VoiceRecorder.startRecording({ directory: Directory.Cache });
  }

  async pause(): Promise<void> {
    await VoiceRecorder.pauseRecording();
  }

  async resume(): Promise<void> {
    const { value } = await VoiceRecorder.resumeRecording();
    if (!value) throw new Error('no microphone');
  }

  async stop(): Promise<Recording> {
    const { uri = '', msDuration } = (await VoiceRecorder.stopRecording()).value;
    try {
      const sound = await fetch(Capacitor.convertFileSrc(uri));
      return { sound: await sound.blob(), seconds: msDuration / 1000 };
    } finally {
      const path = uri.replace(/.*\//, '');
      await Filesystem.deleteFile({ directory: Directory.Cache, path }).catch((error) => console.debug(error));
    }
  }

  async cancel(): Promise<void> {
    await this.stop().catch(() => undefined);
  }
}
