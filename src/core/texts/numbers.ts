/** A number, which some services write as a text; nothing for what is none. */
export function numberOf(value: unknown): number | undefined {
  const number = typeof value === 'string' && value.trim() ? Number(value) : value;
  return typeof number === 'number' && !Number.isNaN(number) ? number : undefined;
}

/** Turns texts into numbers where a service may write either: the entries of these names in all records of its answer. */
export function withNumbers<T>(data: T, names: readonly string[]): T {
  if (Array.isArray(data)) return data.map((one) => withNumbers(one, names)) as T;
  if (typeof data !== 'object' || !data) return data;
  const entries = Object.entries(data).map(([name, value]) => {
    return [name, typeof value === 'string' && names.includes(name) ? numberOf(value) : withNumbers(value, names)];
  });
  return { ...data, ...Object.fromEntries(entries) };
}
