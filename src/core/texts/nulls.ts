/**
 * The key under which a record keeps its removed null fields. It is a symbol, because object spread copies symbols, but
 * loops and JSON skip them.
 */
const NULLS = Symbol('nulls');

type RecordWithNulls = Record<string, unknown> & { [NULLS]?: Record<string, null> };

/**
 * Removes null items from all lists, and null fields from all records, so that defaults like `{ name = '' }` apply.
 * `toJson` restores the fields.
 */
export function withoutNulls(data: unknown): unknown {
  if (typeof data !== 'object' || !data) return data;
  if (Array.isArray(data)) return data.filter((item) => item !== null).map(withoutNulls);
  const record: RecordWithNulls = {};
  for (const [name, value] of Object.entries(data)) {
    if (value === null) (record[NULLS] ??= {})[name] = null;
    else record[name] = withoutNulls(value);
  }
  return record;
}

/** Restores the null fields of one record, but not those of the records in it. */
export function withNulls<T>(record: T): T {
  const nulls = (record as RecordWithNulls | null | undefined)?.[NULLS];
  return nulls ? { ...nulls, ...record } : record;
}

/** Converts data to JSON, including the null fields that `withoutNulls` has removed. */
export const toJson = (data: unknown): string => JSON.stringify(data, (_, value) => withNulls(value));
