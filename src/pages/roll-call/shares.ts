import type { HalfDay, SchoolStatistics } from './roll-call.service';

/** The pupils with one status, such as sick leave. */
export interface Share {
  item: string;
  colour: string;
  count: number;
  /** In hundredths of a per cent. */
  basisPoints: number;
}

/** 100% in basis points. */
export const WHOLE = 10_000;

/** The shares add up to 100%. If `half` is 0, each pupil counts twice, once per half-day. */
export function sharesOf({ count = 0, result = [] }: Partial<SchoolStatistics>, half: HalfDay | 0): Share[] {
  const [sums] = result;
  const uncalled = count * (half ? 1 : 2) - (sums?.total_count ?? 0);
  const parts = [
    { item: '正常', colour: '#32CD32', count: sums?.normal_count ?? 0 },
    { item: '病假', colour: '#00BFFF', count: sums?.leave_sick ?? 0 },
    { item: '事假', colour: '#FF7F50', count: sums?.leave_personal ?? 0 },
    { item: '旷课', colour: '#FF0000', count: sums?.absence_count ?? 0 },
  ];
  const rest = { item: '未点名', colour: '#696969', count: Math.max(0, uncalled) };
  const all = parts.reduce((sum, part) => sum + part.count, rest.count);
  const shares = parts.map((part) => ({ ...part, basisPoints: all && Math.round((part.count / all) * WHOLE) }));
  const left = shares.reduce((sum, { basisPoints }) => sum - basisPoints, WHOLE);
  // If rounding up has led to more than 100%, reduces the largest share.
  if (left < 0)
    shares.reduce((largest, one) => (one.basisPoints > largest.basisPoints ? one : largest)).basisPoints += left;
  return [...shares, { ...rest, basisPoints: Math.max(0, left) }];
}

export const percent = (basisPoints: number) => `${(basisPoints / 100).toFixed(2)}%`;
