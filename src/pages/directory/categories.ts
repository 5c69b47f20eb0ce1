import { CLUBS } from './categories/club';
import { PARENT, PARENTS } from './categories/parent';
import { RESIDENT, RESIDENTS } from './categories/resident';
import { STAFF, STAFF_MEMBER } from './categories/staff';
import { STUDENT, STUDENTS } from './categories/student';
import type { Category, PersonKind } from './category';

export const NO_RIGHT = '您无权限查看';

/** In display order. */
export const CATEGORIES: readonly Category[] = [STUDENTS, PARENTS, STAFF, RESIDENTS, CLUBS];

const BY_NAME = { student: STUDENTS, parent: PARENTS, staff: STAFF, resident: RESIDENTS, club: CLUBS };
const KINDS = { student: STUDENT, parent: PARENT, staff: STAFF_MEMBER, resident: RESIDENT };

export const categoryOf = (name: keyof typeof BY_NAME): Category => BY_NAME[name];
export const personKindOf = (name: keyof typeof KINDS): PersonKind => KINDS[name];
