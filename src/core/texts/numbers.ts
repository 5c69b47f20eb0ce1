/** Reads a number, which some services send as text. Returns undefined for anything else. */
export function numberOf(value: unknown): number | undefined {
  const number = typeof value === 'string' && value.trim() ? Number(value) : value;
  return typeof number === 'number' && !Number.isNaN(number) ? number : undefined;
}

/** Converts the fields `names` to numbers in all records of a reply, because some services send numbers as text. */
export function withNumbers<T>(data: T, names: readonly string[]): T {
  if (Array.isArray(data)) return data.map((one) => withNumbers(one, names)) as T;
  if (typeof data !== 'object' || !data) return data;
  const entries = Object.entries(data).map(([name, value]) => {
    return [name, typeof value === 'string' && names.includes(name) ? numberOf(value) : withNumbers(value, names)];
  });
  return { ...data, ...Object.fromEntries(entries) };
}
