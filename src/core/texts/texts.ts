type MaybeText = string | null | undefined;

/** The label of a relation's `userType`. */
export const MAP: Readonly<Record<string, string>> = { STAFF: '教师', STUDENT: '学生', PATRIARCH: '家长' };

/** Stands for the name of a person, a school or a thing that was entered without one. */
export const NAMELESS = '未命名';

/** 6 to 16 characters without blanks, of at least two kinds: Chinese, letters, digits, others. */
export const PWDRegular = /^(?![\u4E00-\u9FA5]+$)(?![A-Za-z]+$)(?!\d+$)(?![^\u4E00-\u9FA5A-Za-z\d]+$)\S{6,16}$/;
export const PHONERegular = /^1[3-9]\d{9}$/;
export const IDRegular = /^[1-9]\d{5}(19|20)\d{2}(0[1-9]|1[0-2])(0[1-9]|[12]\d|3[01])\d{3}[\dXx]$/;

/** Words that comments never show. A longer word stands before the one that it contains. */
export const KEYWORDS: readonly string[] = ['爆炸事件', '暴力事件', '跳楼事件', '恐怖袭击', '跳楼'];

export function valiMobile(mobile: MaybeText): boolean {
  return PHONERegular.test(mobile ?? '');
}

/** Puts the replacement in place of the characters from `start` (counted from 1) up to `end`. */
export function strReplace(text: MaybeText, start: number, end: number, replacement: string): string {
  return text ? text.slice(0, start - 1) + replacement + text.slice(end) : '';
}

export function hidePhone(phone: MaybeText = ''): string {
  return strReplace(phone, 4, 7, '****');
}

export function isNumber(value: unknown): boolean {
  return !Number.isNaN(parseFloat(`${value}`));
}

/** The exact decimal sum of two scores; what is no number counts as 0. */
export function accAdd(a: unknown, b: unknown): number {
  const [x, y] = [Number(a) || 0, Number(b) || 0];
  const decimals = (value: number) => `${value}`.split('.')[1]?.length ?? 0;
  return Number((x + y).toFixed(Math.max(decimals(x), decimals(y))));
}

/** A random version 4 id. The clock is mixed in, and it works outside secure pages too. */
export function getUUID(): string {
  let time = Date.now();
  return 'xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx'.replace(/[xy]/g, (place) => {
    const digit = Math.floor((time + Math.random() * 16) % 16);
    time = Math.floor(time / 16);
    return (place === 'x' ? digit : (digit & 3) | 8).toString(16);
  });
}

/** The key of a local row: four random characters, the time, five random digits. */
export function createRandomId(): string {
  return `${(Math.random() * 1e7).toString(16).slice(0, 4)}${Date.now()}${`${Math.random()}`.slice(2, 7)}`;
}

/** Blocked words from the text of their file. */
export function splitWords(content: string): string[] {
  return content
    .split(',')
    .map((word) => word.trim())
    .filter(Boolean);
}

export function maskWords(text: string, words = KEYWORDS): string {
  return words.reduce((masked, word) => masked.replaceAll(word, '*'.repeat([...word].length)), text);
}

/** Addresses joined by ","; a comma inside a whole web address doesn't split it. */
export function strUrlToList(text: MaybeText): string[] {
  const list = text ?? '';
  return list.split(list.includes('http') ? /,(?=http)/ : ',').filter((address) => address.trim());
}

/** What follows the last ".", as written; the whole text without one. */
export function getSuffix(text: MaybeText): string {
  return (text ?? '').split('.').at(-1) ?? '';
}

/** The file name at the end of an address, readable. Decode it nowhere else: a name may hold a real "%". */
export function fileNameOf(address: MaybeText): string {
  const name = (address ?? '').split('/').at(-1) ?? '';
  try {
    return decodeURIComponent(name);
  } catch {
    return name;
  }
}

/** The file name of an address without its suffix; nothing for a name that has none. */
export function getName(address: MaybeText): string {
  const name = fileNameOf(address);
  return name.slice(0, Math.max(0, name.lastIndexOf('.')));
}

/** A name that stays inside its folder; in front of every write, open and delete. */
export function safeFileName(name: string): string {
  return name.replace(/[/\\\p{Cc}]/gu, '_').replace(/^\.*$/, '_');
}

/** Services disagree with themselves whether an id is a number or a text. */
export function sameId(a: string | number | undefined, b: string | number | undefined): boolean {
  return a != null && `${a}` === `${b}`;
}

/** An id as one segment of a request path. */
export function pathSegment(id: string | number): string {
  // Browsers take "%2E%2E" for ".." as well, so dots alone are escaped twice: no record has such an id.
  return encodeURIComponent(id).replace(/^\.{1,2}$/, (dots) => '%252E'.repeat(dots.length));
}

/** The address of a web page, parsed; nothing for any other scheme, nor for the app's own origin. */
export function webUrl(address: MaybeText): URL | undefined {
  try {
    const url = new URL(address ?? '');
    return /^https?:$/.test(url.protocol) && url.origin !== location.origin ? url : undefined;
  } catch {
    return undefined;
  }
}

/** What a dialler understands of a number as people write it: the first of several, and no extension. */
export function dialable(phone: MaybeText): string {
  const [first = ''] = `${phone ?? ''}`.normalize('NFKC').split(/[,;、/转]/);
  return first.replace(/[^\d+-]/g, '');
}

/** The size of a file in words. */
export function getFileSize(bytes: number): string {
  const units: [string, number][] = [
    ['GB', 1024 ** 3],
    ['MB', 1024 ** 2],
    ['KB', 1024],
  ];
  if (!(bytes >= 0)) return '大小未知';
  if (bytes >= 1024 ** 4) return '文件超过1TB';
  const [name, unit] = units.find(([, size]) => bytes >= size) ?? units[2]!;
  return bytes === unit && name !== 'KB' ? `1${name}` : `${(bytes / unit).toFixed(2)}${name}`;
}
