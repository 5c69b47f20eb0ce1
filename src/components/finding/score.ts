/** A number, or a text such as "2.5" or the unfinished "3.". An empty text is no score. */
export type Score = number | string;

/** Returns a score as a number; NaN for no score. */
export function parseScore(point: Score | null | undefined): number {
  return parseFloat(`${point ?? ''}`);
}

/** Reduces a typed score to digits and one decimal place. Whole numbers are returned as numbers. */
export function cleanTypedScore(text: string): Score {
  const [whole = '', ...decimals] = text.replace(/[^\d.]/g, '').split('.');
  if (decimals.length) return `${whole}.${decimals.join('').slice(0, 1)}`;
  return whole && Number(whole);
}
