/** The entries of a record, each under what tells it from the others. */
export type Entries<V> = ReadonlyMap<string, V>;

/**
 * For a record that several people keep: what its user has added, changed or removed since it was `read`, applied to what
 * is there `now`, in the user's order. What earlier tries of the user have left there, though their answers got lost,
 * counts as the user's own.
 */
export function changesOn<V>(
  now: Entries<V>,
  { read, mine, tried = [] }: { read: Entries<V>; mine: Entries<V>; tried?: readonly Entries<V>[] },
): Map<string, V> {
  const same = (one?: V, other?: V) => JSON.stringify(one) === JSON.stringify(other);
  const result = new Map<string, V>();
  for (const key of new Set([...mine.keys(), ...now.keys()])) {
    const [there, wanted] = [now.get(key), mine.get(key)];
    const before = tried.some((entries) => same(there, entries.get(key))) ? there : read.get(key);
    const value = same(wanted, before) ? there : wanted;
    if (value !== undefined) result.set(key, value);
  }
  return result;
}
