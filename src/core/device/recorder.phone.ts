import { VoiceRecorder } from '@independo/capacitor-voice-recorder';
import type { Recorder, Recording } from './recorder';

export class PhoneRecorder implements Recorder {
  async start(): Promise<void> {
    // An iPhone asks here; on Android the user has been asked already.
    const { value } = await VoiceRecorder.requestAudioRecordingPermission();
    if (!value) throw new Error('no microphone');
    await VoiceRecorder.startRecording();
  }

  async pause(): Promise<void> {
    await VoiceRecorder.pauseRecording();
  }

  async resume(): Promise<void> {
    await VoiceRecorder.resumeRecording();
  }

  async stop(): Promise<Recording> {
    const { value } = await VoiceRecorder.stopRecording();
    const sound = await fetch(`data:${value.mimeType};base64,${value.recordDataBase64}`);
    return { sound: await sound.blob(), seconds: value.msDuration / 1000 };
  }

  async cancel(): Promise<void> {
    await VoiceRecorder.stopRecording().catch(() => undefined);
  }
}
