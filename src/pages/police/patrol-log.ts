import type { VoiceNote } from '../../components/voice/audio-record.component';
import { checkFileType } from '../../core/device/media-kinds';
import { getSuffix } from '../../core/texts/texts';
import { isMedia, textOf, voiceOf, type LogChange, type PoliceSign, type SignFile } from './police.service';

/** The log as the user has entered it. */
export interface PatrolLog {
  text: string;
  /** Addresses of pictures and clips. */
  media: readonly string[];
  voice?: VoiceNote;
}

/** Returns what must be sent to turn the stored log into the entered one. */
export function changeOf(stored: PoliceSign, { text, media, voice }: PatrolLog, signoutStatus: boolean): LogChange {
  const files = media.map((url, index) => mediaFile(url, index + 1));
  if (voice) files.push(voiceFile(voice));
  const earlier = [...(stored.files ?? []).filter(isMedia), voiceOf(stored)].filter((file) => file !== undefined);
  const deleted = earlier.filter(({ fileUrl }) => {
    const place = files.findIndex((file) => file.fileUrl === fileUrl);
    if (place >= 0) files.splice(place, 1);
    return place < 0;
  });
  return {
    log: { id: stored.log?.[0]?.id ?? '', pinsContent: text },
    delFiles: deleted.map(({ id }) => id).join(','),
    file: files,
    signoutStatus,
  };
}

/** Ignores spaces around the text, because the service may remove them. */
export function isStored(stored: PoliceSign, log: PatrolLog): boolean {
  const { delFiles, file } = changeOf(stored, log, true);
  return textOf(stored).trim() === log.text.trim() && !delFiles && !file.length;
}

function mediaFile(fileUrl: string, number: number): SignFile {
  const fileType = checkFileType(fileUrl) ? '0' : '1';
  return { id: '', fileName: `附件${number}.${getSuffix(fileUrl)}`, fileUrl, fileType };
}

function voiceFile({ url, duration, size = 0 }: VoiceNote): SignFile {
  return {
    id: '',
    logId: '',
    fileName: `录音${Date.now()}`,
    fileType: '2',
    fileUrl: url,
    fileLength: duration,
    fileSize: bytesToSize(size),
  };
}

const UNITS = ['B', 'KB', 'MB', 'GB'];

/** Formats a size as the service stores it, such as "1.000 KB". */
export function bytesToSize(bytes: number): string {
  if (!bytes) return '0 B';
  const unit = Math.floor(Math.log2(bytes) / 10);
  return `${(bytes / 1024 ** unit).toPrecision(4)} ${UNITS[unit]}`;
}
