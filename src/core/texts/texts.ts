type MaybeText = string | null | undefined;

/** The labels of `userType` in a `Relation`. */
export const MAP: Readonly<Record<string, string>> = { STAFF: '教师', STUDENT: '学生', PATRIARCH: '家长' };

export const NAMELESS = '未命名';

/** 6 to 16 characters without blanks. At least two of: Chinese, letters, digits, others. */
export const PWDRegular = /^(?![\u4E00-\u9FA5]+$)(?![A-Za-z]+$)(?!\d+$)(?![^\u4E00-\u9FA5A-Za-z\d]+$)\S{6,16}$/;
export const PHONERegular = /^1[3-9]\d{9}$/;
export const IDRegular = /^[1-9]\d{5}(19|20)\d{2}(0[1-9]|1[0-2])(0[1-9]|[12]\d|3[01])\d{3}[\dXx]$/;

/**
 * Matches everything to remove from a phone number, such as "+86", spaces, hyphens and invisible marks. Keeps "+" and
 * "+8" while they are the whole text, because the user may be typing "+86".
 */
export const PHONE_EXTRAS = /^\D*\+86|(?!^\+8?$)\D/g;

/** Returns "" for "+" and "+8", which aren't phone numbers yet. */
export function withoutPartialCode(phone: string): string {
  return /^\+8?$/.test(phone) ? '' : phone;
}

/** Masked in comments on bullying reports. Longer words come first: "跳楼事件" contains "跳楼". */
export const KEYWORDS: readonly string[] = ['爆炸事件', '暴力事件', '跳楼事件', '恐怖袭击', '跳楼'];

export function valiMobile(mobile: MaybeText): boolean {
  return PHONERegular.test(mobile ?? '');
}

/** `start` and `end` are inclusive and count from 1. */
export function strReplace(text: MaybeText, start: number, end: number, replacement: string): string {
  return text ? text.slice(0, start - 1) + replacement + text.slice(end) : '';
}

export function hidePhone(phone: MaybeText = ''): string {
  return strReplace(phone, 4, 7, '****');
}

/** Also true for "12a". */
export function isNumber(value: unknown): boolean {
  return !Number.isNaN(parseFloat(`${value}`));
}

/** Adds without rounding errors: 0.1 + 0.2 is 0.3. Accepts numbers as text. Invalid values count as 0. */
export function accAdd(a: unknown, b: unknown): number {
  const x = Number(a) || 0;
  const y = Number(b) || 0;
  const decimals = (value: number) => `${value}`.split('.')[1]?.length ?? 0;
  return Number((x + y).toFixed(Math.max(decimals(x), decimals(y))));
}

/** Returns a random UUID. `crypto.randomUUID` would need HTTPS. */
export function getUUID(): string {
  let time = Date.now();
  return 'xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx'.replace(/[xy]/g, (place) => {
    const digit = Math.floor((time + Math.random() * 16) % 16);
    time = Math.floor(time / 16);
    return (place === 'x' ? digit : (digit & 3) | 8).toString(16);
  });
}

export function createRandomId(): string {
  return `${(Math.random() * 1e7).toString(16).slice(0, 4)}${Date.now()}${`${Math.random()}`.slice(2, 7)}`;
}

export function splitWords(content: string): string[] {
  return content
    .split(',')
    .map((word) => word.trim())
    .filter(Boolean);
}

export function maskWords(text: string, words = KEYWORDS): string {
  return words.reduce((masked, word) => masked.replaceAll(word, '*'.repeat([...word].length)), text);
}

/** Splits addresses joined by ",", but not at the commas in a web address. */
export function strUrlToList(text: MaybeText): string[] {
  const list = text ?? '';
  return list.split(list.includes('http') ? /,(?=http)/ : ',').filter((address) => address.trim());
}

/** Returns "pdf" for "a.pdf" and for "pdf". */
export function getSuffix(text: MaybeText): string {
  return (text ?? '').split('.').at(-1) ?? '';
}

/** Returns the decoded file name of an address. Don't decode the name again: it may contain "%". */
export function fileNameOf(address: MaybeText): string {
  const name = (address ?? '').split('/').at(-1) ?? '';
  try {
    return decodeURIComponent(name);
  } catch {
    return name;
  }
}

/** Returns the file name without its suffix, or "" if there is no suffix. */
export function getName(address: MaybeText): string {
  const name = fileNameOf(address);
  return name.slice(0, Math.max(0, name.lastIndexOf('.')));
}

/** Keeps a file name from leading to another folder. Call this before you write, open or delete a file. */
export function safeFileName(name: string): string {
  return name.replace(/[/\\\p{Cc}]/gu, '_').replace(/^\.*$/, '_');
}

/** Whether two ids are the same. Services send ids as numbers or as text. */
export function sameId(a: string | number | undefined, b: string | number | undefined): boolean {
  return a != null && `${a}` === `${b}`;
}

/** Escapes an id for use as one segment of a request path. */
export function pathSegment(id: string | number): string {
  // Browsers read "%2E%2E" as "..", so the id ".." is escaped twice.
  return encodeURIComponent(id).replace(/^\.{1,2}$/, (dots) => '%252E'.repeat(dots.length));
}

export function withQuery(address: string, query: string): string {
  return `${address}${address.includes('?') ? '&' : '?'}${query}`;
}

/** Parses a web address. Returns undefined for other texts and for the app's own pages. */
export function webUrl(address: MaybeText): URL | undefined {
  try {
    const url = new URL(address ?? '');
    return /^https?:$/.test(url.protocol) && url.origin !== location.origin ? url : undefined;
  } catch {
    return undefined;
  }
}

/** Returns the number to dial: the first of several, without its extension. */
export function dialable(phone: MaybeText): string {
  const [first = ''] = `${phone ?? ''}`.normalize('NFKC').split(/[,;、/转]/);
  return first.replace(/[^\d+-]/g, '');
}

/** Formats a file size, such as "1.50MB". */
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
