/*
 * Derives what the app needs to know about a file from the suffix of its name. `getFileType` puts
 * the suffix in lower case, `fileKind` looks up its kind, and `getMediaType` and `checkFileType`
 * narrow that kind down further. `getFileMimeType` works apart from them: it takes the suffix
 * itself and has its own table.
 */
import { getSuffix } from '../texts/texts';

export type FileKind =
  'picture' | 'clip' | 'sound' | 'document' | 'sheet' | 'slides' | 'pdf' | 'text' | 'archive' | 'other';

export const PICTURE = 'PICTURE';
export const VIDEO = 'VIDEO';
export type MediaType = typeof PICTURE | typeof VIDEO;

const SUFFIXES: Record<Exclude<FileKind, 'other'>, string[]> = {
  picture: ['jpg', 'jpeg', 'png', 'bmp', 'gif'],
  clip: ['mp4', 'avi'],
  sound: ['mp3', 'm4a'],
  document: ['doc', 'docx'],
  sheet: ['xls', 'xlsx'],
  slides: ['ppt', 'pptx'],
  pdf: ['pdf'],
  text: ['txt'],
  archive: ['zip', 'rar', '7z'],
};
/**
 * Turns the table round, so that `xlsx` leads to `sheet`. A suffix may stand under one kind only,
 * because a later entry would replace the earlier one.
 */
const KINDS = new Map(
  Object.entries(SUFFIXES).flatMap(([kind, suffixes]) => suffixes.map((suffix) => [suffix, kind as FileKind])),
);

/**
 * Independent of `SUFFIXES`: `mov` has a MIME type here, but its kind is `other`.
 */
const MIME_TYPES = new Map([
  ['txt', 'text/plain'],
  ['docx', 'application/vnd.openxmlformats-officedocument.wordprocessingml.document'],
  ['doc', 'application/msword'],
  ['pptx', 'application/vnd.openxmlformats-officedocument.presentationml.presentation'],
  ['ppt', 'application/vnd.ms-powerpoint'],
  ['xlsx', 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet'],
  ['xls', 'application/vnd.ms-excel'],
  ['zip', 'application/x-zip-compressed'],
  ['rar', 'application/octet-stream'],
  ['pdf', 'application/pdf'],
  ['jpg', 'image/jpeg'],
  ['jpeg', 'image/jpeg'],
  ['png', 'image/png'],
  ['bmp', 'image/bmp'],
  ['gif', 'image/gif'],
  ['wav', 'audio/x-wav'],
  ['mp3', 'audio/x-mpeg'],
  ['m4a', 'audio/mp4'],
  ['wma', 'audio/x-ms-wma'],
  ['avi', 'video/x-msvideo'],
  ['mov', 'video/quicktime'],
  ['rmvb', 'audio/x-pn-realaudio'],
  ['mp4', 'video/mp4'],
  ['3gp', 'video/3gpp'],
]);

export function getFileType(name: string | null | undefined): string {
  return getSuffix(name).toLowerCase();
}

export function fileKind(name: string | null | undefined): FileKind {
  return KINDS.get(getFileType(name)) ?? 'other';
}

export function getMediaType(address: string | null | undefined): MediaType | undefined {
  const kind = fileKind(address);
  if (kind === 'picture') return PICTURE;
  return kind === 'clip' ? VIDEO : undefined;
}

/** Returns false for clips, and true for all other files. */
export function checkFileType(address: string | null | undefined): boolean {
  return getMediaType(address) !== VIDEO;
}

/**
 * Expects the lower-case suffix that `getFileType` returns, because the lookup is case-sensitive.
 * An unlisted suffix becomes part of the result, so `7z` gives `application/7z`.
 */
export function getFileMimeType(fileType: string): string {
  return MIME_TYPES.get(fileType) ?? `application/${fileType}`;
}
