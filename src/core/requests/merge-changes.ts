export type Entries<V> = ReadonlyMap<string, V>;

/**
 * Merges the user's changes into a record that colleagues may have changed as well. `original` is the record that the
 * user opened, `mine` the same record with the user's changes, and `now` the stored record.
 *
 * `sentVersions` are earlier versions of `mine` whose replies were lost. If their changes are in `now`, they count as
 * the user's own, so `mine` replaces them.
 */
export function mergeChanges<V>(
  now: Entries<V>,
  {
    original,
    mine,
    sentVersions = [],
  }: { original: Entries<V>; mine: Entries<V>; sentVersions?: readonly Entries<V>[] },
): Map<string, V> {
  const isSame = (one?: V, other?: V) => JSON.stringify(one) === JSON.stringify(other);
  const result = new Map<string, V>();
  for (const key of new Set([...mine.keys(), ...now.keys()])) {
    const stored = now.get(key);
    const wanted = mine.get(key);
    const before = sentVersions.some((entries) => isSame(stored, entries.get(key))) ? stored : original.get(key);
    const value = isSame(wanted, before) ? stored : wanted;
    if (value !== undefined) result.set(key, value);
  }
  return result;
}
