/*
 * Checks the lookups by file suffix with tables of names, including upper-case suffixes, names
 * with several dots and a missing name.
 */
import { checkFileType, fileKind, getFileMimeType, getFileType, getMediaType } from './media-kinds';

describe('media kinds', () => {
  // `b.constructor` would find an inherited property if the kinds were kept in a plain object.
  // `b.jpg?x=1` shows that a query counts as part of the suffix.
  it.each([
    ['https://a.cn/b.JPG', 'picture', 'PICTURE', true],
    ['b.MP4', 'clip', 'VIDEO', false],
    ['b.avi', 'clip', 'VIDEO', false],
    ['b.m4a', 'sound', undefined, true],
    ['b.final.XLSX', 'sheet', undefined, true],
    ['b.jpg?x=1', 'other', undefined, true],
    ['b.constructor', 'other', undefined, true],
    [undefined, 'other', undefined, true],
  ])('finds the kind and media type of %s', (name, kind, type, isNotClip) => {
    expect([fileKind(name), getMediaType(name), checkFileType(name)]).toEqual([kind, type, isNotClip]);
  });

  // `dwg` has no entry in the MIME table, so its type is built from the suffix.
  it.each([
    ['Data.XLS', 'application/vnd.ms-excel'],
    ['photo.jpeg', 'image/jpeg'],
    ['plan.dwg', 'application/dwg'],
  ])('%s has the MIME type %s', (name, type) => expect(getFileMimeType(getFileType(name))).toBe(type));
});
