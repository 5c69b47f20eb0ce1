import { refuse, type Json } from './router.ts';

/** A query for a list. Pages count from 0. Rows must meet all filters. */
export interface SearchQuery {
  page?: number;
  size?: number;
  sort?: string;
  filters?: { name: string; op?: string; value?: unknown }[];
}

/** Reads a field, or a nested one such as "creator.id". */
const field = (row: Json, name: string): unknown => name.split('.').reduce((value, key) => value?.[key], row);

const isEmpty = (value: unknown) => value === undefined || value === null || value === '';

function compare(a: unknown, b: unknown): number {
  if (isEmpty(a) || isEmpty(b)) return Number(!isEmpty(a)) - Number(!isEmpty(b));
  const numbers = [Number(a), Number(b)] as const;
  if (!numbers.some(Number.isNaN)) return numbers[0] - numbers[1];
  return String(a) < String(b) ? -1 : Number(String(a) > String(b));
}

const OPERATORS: Record<string, (value: unknown, wanted: Json) => boolean> = {
  '=': (value, wanted) => String(value) === String(wanted),
  '<>': (value, wanted) => !isEmpty(value) && String(value) !== String(wanted),
  '*': (value, wanted) => String(value ?? '').includes(String(wanted)),
  in: (value, wanted) =>
    (Array.isArray(wanted) ? wanted : String(wanted).split(',')).map(String).includes(String(value)),
  '>': (value, wanted) => !isEmpty(value) && compare(value, wanted) > 0,
  '>=': (value, wanted) => !isEmpty(value) && compare(value, wanted) >= 0,
  '<=': (value, wanted) => !isEmpty(value) && compare(value, wanted) <= 0,
};

/** Ignores filters without a value. Rows without the filtered field match no filter. */
export function select<T>(rows: readonly T[], { sort, filters = [] }: SearchQuery): T[] {
  const found = rows.filter((row) =>
    filters.every(({ name, op = '=', value }) => isEmpty(value) || OPERATORS[op]?.(field(row, name), value)),
  );
  const orders = (sort ?? '').split(',').map((order) => order.trim().split(/\s+/));
  return found.sort((a, b) => {
    for (const [name, direction] of orders) {
      const order = name ? compare(field(a, name), field(b, name)) : 0;
      if (order) return direction?.toUpperCase() === 'DESC' ? -order : order;
    }
    return 0;
  });
}

/**
 * Filters and sorts a list, and returns one page of the result. Pages count from 0. Only requests for one row, which
 * need just the total number of rows, may leave out the page.
 */
export function search<T>(rows: readonly T[], query: SearchQuery) {
  if (query.page === undefined && Number(query.size) !== 1) throw refuse(400, '缺少页码');
  const found = select(rows, query);
  const page = Number(query.page ?? 0);
  const size = Number(query.size ?? 10);
  return { rows: found.slice(page * size, (page + 1) * size), total: found.length, page, size };
}

/** Returns one page of a list. Here, pages count from 1. */
export function paged<T>(rows: readonly T[], query: { page?: number | string; size?: number | string }) {
  const current = Number(query.page);
  const size = Number(query.size ?? 10);
  if (!(current >= 1)) throw refuse(400, '页码不正确');
  const records = rows.slice((current - 1) * size, current * size);
  return { records, current, size, total: rows.length, pages: Math.ceil(rows.length / size) };
}
