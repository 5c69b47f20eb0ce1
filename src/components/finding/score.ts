/** A score as it is held: a number, or what was typed so far. Empty without one. */
export type Point = number | string;

/** What a score reads as; NaN for none. "3." counts as 3. */
export function pointOf(point: Point | null | undefined): number {
  return parseFloat(`${point ?? ''}`);
}

/** What stays of a typed score: digits, and one decimal after the first point. Whole numbers become numbers. */
export function typedPoint(text: string): Point {
  const [whole = '', ...decimals] = text.replace(/[^\d.]/g, '').split('.');
  if (decimals.length) return `${whole}.${decimals.join('').slice(0, 1)}`;
  return whole && Number(whole);
}
