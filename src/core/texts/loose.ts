import { withoutNulls } from './nulls';
import { strUrlToList } from './texts';

/* Some services send records and lists as JSON text, which may be broken. */

function parseJson(value: unknown): unknown {
  if (typeof value !== 'string') return value;
  try {
    return withoutNulls(JSON.parse(value));
  } catch {
    return value;
  }
}

/** Reads a record, or its JSON text. Returns {} if it is broken or missing. */
export function parseRecord<T extends object>(value: unknown): Partial<T> {
  const record = parseJson(value);
  return typeof record === 'object' && record && !Array.isArray(record) ? record : {};
}

/** Reads a list, or its JSON text. Returns [] if it is broken or missing. */
export function parseJsonList<T>(value: unknown): T[] {
  const list = parseJson(value);
  return Array.isArray(list) ? list : [];
}

/** Like `parseJsonList`, but also reads texts joined by ",". */
export function parseList<T>(value: unknown): T[] {
  if (typeof value !== 'string' || /^\s*([[{]|null\s*$)/.test(value)) return parseJsonList(value);
  return strUrlToList(value).map((part) => part.trim()) as T[];
}
