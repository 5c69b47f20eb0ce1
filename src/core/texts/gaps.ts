/** Where a record keeps what it lacks: copies by `{ ...record }` take it along, and nothing else notices. */
const GAPS = Symbol('gaps');

type WithGaps = Record<string, unknown> & { [GAPS]?: Record<string, null> };

/** What a record lacks, servers send as null: here it is absent, so that a default takes its place. */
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

/** A record as whole as it came. */
export function withGaps<T>(record: T): T {
  const gaps = (record as WithGaps | null | undefined)?.[GAPS];
  return gaps ? { ...gaps, ...record } : record;
}

/** What goes back to a server, as JSON text: its records are as whole as they came. */
export const toJson = (data: unknown): string => JSON.stringify(data, (_, value) => withGaps(value));
