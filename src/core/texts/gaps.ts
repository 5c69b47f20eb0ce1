/**
 * The key under which a record keeps its null fields. `{ ...record }` copies a symbol, while loops and JSON ignore it.
 */
const GAPS = Symbol('gaps');

type WithGaps = Record<string, unknown> & { [GAPS]?: Record<string, null> };

/** Removes the null fields of all records, so that defaults such as `{ name = '' }` apply. `withGaps` restores them. */
export function withoutGaps(data: unknown): unknown {
  if (typeof data !== 'object' || !data) return data;
  if (Array.isArray(data)) return data.map(withoutGaps);
  const record: WithGaps = {};
  for (const [name, value] of Object.entries(data)) {
    if (value === null) (record[GAPS] ??= {})[name] = null;
    else record[name] = withoutGaps(value);
  }
  return record;
}

/** Restores the null fields that `withoutGaps` has removed from a record. */
export function withGaps<T>(record: T): T {
  const gaps = (record as WithGaps | null | undefined)?.[GAPS];
  return gaps ? { ...gaps, ...record } : record;
}

/** Converts data to JSON, including the null fields that `withoutGaps` has removed. */
export const toJson = (data: unknown): string => JSON.stringify(data, (_, value) => withGaps(value));
