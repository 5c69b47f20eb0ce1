/** An administrative area as the platform sends it. */
export interface PlainArea {
  id: string;
  name: string;
}

export interface AdminArea extends PlainArea {
  /** The names from the province down to this area, joined by ",". */
  fullName: string;
  parentId: string;
}

/** The filters of the school search. They are stored until the user signs out. */
export interface SchoolFilter {
  /** One list for each level: the city, the district and the streets. */
  areas: readonly (readonly AdminArea[])[];
  /** Id from `NATURES`. */
  nature: string;
  /** Ids from `STAGES`. */
  stages: readonly string[];
}

interface Choice {
  id: string;
  name: string;
}

export const NATURES: readonly Choice[] = [
  { id: '0', name: '不限' },
  { id: 'PUB', name: '公办' },
  { id: 'PRI', name: '民办' },
];

export const STAGES: readonly Choice[] = [
  { id: '1', name: '幼儿园' },
  { id: '2', name: '小学' },
  { id: '3', name: '初中' },
  { id: '4', name: '高中' },
  { id: '5', name: '完全中学' },
  { id: '6', name: '九年一贯' },
  { id: '7', name: '十二年一贯' },
];

// `ProfileService` removes these keys when the user signs out.
const AREA_KEYS = ['schoolFilterAreaFir', 'schoolFilterAreaSec', 'schoolFilterAreaThi'];
const NATURE_KEY = 'schoolFilterState';
const STAGE_KEY = 'schoolFilterType';

function readList<T>(key: string): T[] {
  try {
    const list: unknown = JSON.parse(localStorage.getItem(key) ?? '[]');
    return Array.isArray(list) ? list : [];
  } catch {
    return [];
  }
}

export function readFilter(): SchoolFilter {
  return {
    areas: AREA_KEYS.map((key) => readList<AdminArea>(key)),
    nature: localStorage.getItem(NATURE_KEY) ?? '0',
    stages: readList<string>(STAGE_KEY),
  };
}

export function storeFilter({ areas, nature, stages }: SchoolFilter): void {
  AREA_KEYS.forEach((key, level) => localStorage.setItem(key, JSON.stringify(areas[level] ?? [])));
  localStorage.setItem(NATURE_KEY, nature);
  localStorage.setItem(STAGE_KEY, JSON.stringify(stages));
}

/** Returns the full names of the smallest selected areas. */
export function locations({ areas }: SchoolFilter): string[] {
  return areas.findLast((level) => level.length)?.map(({ fullName }) => fullName) ?? [];
}
