/*
 * Gathers the category descriptions into a list in display order and two lookups by short name,
 * through which a name such as `student` leads to its category or to its kind of person. The
 * parameter types allow only names that are keys of the lookup.
 */
import { CLUBS } from './categories/club';
import { PARENT, PARENTS } from './categories/parent';
import { RESIDENT, RESIDENTS } from './categories/resident';
import { STAFF, STAFF_MEMBER } from './categories/staff';
import { STUDENT, STUDENTS } from './categories/student';
import type { Category, PersonKind } from './category';

export const NO_RIGHT = '您无权限查看';

/** In display order. */
export const CATEGORIES: readonly Category[] = [STUDENTS, PARENTS, STAFF, RESIDENTS, CLUBS];

const CATEGORIES_BY_NAME = { student: STUDENTS, parent: PARENTS, staff: STAFF, resident: RESIDENTS, club: CLUBS };
/**
 * Has no `club`, because a club opens `LeagueDetailPage`, which is a component of its own and
 * needs no `PersonKind`.
 */
const PERSON_KINDS_BY_NAME = { student: STUDENT, parent: PARENT, staff: STAFF_MEMBER, resident: RESIDENT };

export const categoryOf = (name: keyof typeof CATEGORIES_BY_NAME): Category => CATEGORIES_BY_NAME[name];
export const personKindOf = (name: keyof typeof PERSON_KINDS_BY_NAME): PersonKind => PERSON_KINDS_BY_NAME[name];
