/*
 * Checks the path that `objectKey` builds from a file name and a day, and that repeated calls
 * differ.
 */
import { objectKey } from './storage';

describe('object keys', () => {
  const noon = new Date(2026, 2, 5, 12);
  it.each([
    ['IMG_3.JPG', 'public/jpg/20260305/IMG_3_', '.JPG'],
    ['a.b,c.mp4', 'public/mp4/20260305/a.b_c_', '.mp4'],
    ['capture', 'public/capture/20260305/_', '.capture'],
  ])('creates a unique key for %s: %s…%s', (name, start, end) => {
    // Both calls pass the same time, so the keys differ only because `objectKey` moves at least 1
    // ms past its last one.
    const keys = [objectKey(name, noon), objectKey(name, noon)];
    expect(new Set(keys).size).toBe(2);
    // The day has only 8 digits, so this removes just the time.
    for (const key of keys) expect(key.replace(/\d{13}/, '')).toBe(start + end);
  });
});
