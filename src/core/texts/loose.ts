import { withoutGaps } from './gaps';
import { strUrlToList } from './texts';

/* Some services keep records and lists as text, and not always whole. */

function parsed(value: unknown): unknown {
  if (typeof value !== 'string') return value;
  try {
    return withoutGaps(JSON.parse(value));
  } catch {
    return value;
  }
}

/** A record that may arrive as such, as JSON text, broken or not at all. */
export function looseRecord<T extends object>(value: unknown): Partial<T> {
  const record = parsed(value);
  return typeof record === 'object' && record && !Array.isArray(record) ? record : {};
}

/** A list that may arrive as such, as JSON text, broken or not at all. */
export function jsonList<T>(value: unknown): T[] {
  const list = parsed(value);
  return Array.isArray(list) ? list.filter((one) => one !== null) : [];
}

/** A list as `jsonList` reads it, or as a text joined by ",". */
export function looseList<T>(value: unknown): T[] {
  if (typeof value !== 'string' || /^\s*([[{]|null\s*$)/.test(value)) return jsonList(value);
  return strUrlToList(value).map((part) => part.trim()) as T[];
}
