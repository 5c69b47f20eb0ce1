import { isSignal, type Signal } from '@angular/core';
import { sameId } from '../../core/texts/texts';

/** A number, which some services send as text. */
export type Figure = number | string;

/** How many people the school has. `nextSemester` and `lastSemester` count students. */
export interface SchoolFacts {
  name?: string;
  nextSemester?: Figure;
  lastSemester?: Figure;
  /** The number of boarders. */
  residentStudent?: Figure;
  staffTotal?: Figure;
}

/**
 * A condition for a number, such as 500 students or more:
 * `{ studentsSelect: true, studentsLogic: 'GTE', studentsMax: 500 }`. Only the logic "RANGE" also uses `studentsMin`.
 * Without `studentsSelect`, the condition is ignored.
 */
export type Bound<Name extends string> = Partial<
  Record<`${Name}Select`, boolean> & Record<`${Name}Logic`, string> & Record<`${Name}Min` | `${Name}Max`, Figure>
>;

/**
 * The size of the schools that belong to a grade, such as 二级学校, by people and boarders. The numbers for `students`
 * include staff.
 */
export type GradeCriterion = { schoolGrades?: Figure } & Bound<'students'> & Bound<'boardingStudents'>;

/** The guards that the school must have, and those that it has. */
export interface PeopleStandard {
  /** Whether the school meets the standard. */
  status?: boolean;
  schoolGrades?: Figure;
  /** A text that says how many guards the school's grade requires. */
  patrolInfo?: string;
  fulltimeParolNum?: Figure;
  parttimeParolNum?: Figure;
}

/** The equipment required for each grade, and what this school has. */
export interface EquipmentStandard {
  met: boolean;
  schoolGrade?: Figure;
  group?: GradeCriterion[];
  list?: { grade?: Figure; children?: EquipmentStandardItem[] }[];
}

export interface EquipmentStandardItem {
  equipment_name?: string;
  number?: Figure;
  /** How many the school has. Only valid in the list for its own grade. */
  peizhi?: Figure;
  school_grades?: Figure;
}

/** The equipment standard of the school's education bureau. */
export interface BureauStandard {
  /** The share of the required equipment that the school has, from 0 to 1. */
  rate?: number;
  list?: { name?: string; standardNum?: Figure; realNum?: Figure }[];
}

export interface GuardTeam {
  groupname?: string;
  /** The number of full-time guards. */
  peopletotal?: Figure;
  /** The number of part-time guards. */
  peoplenostate?: Figure;
  /** The number of guards above the age limit, despite the name. */
  belowAge?: Figure;
  /** The number of high-risk guards. */
  gwNum?: Figure;
}

/** Data about the school. A missing part is shown as "-" and causes no warning. */
export interface SchoolFigures {
  facts?: SchoolFacts;
  people?: PeopleStandard;
  equipment?: EquipmentStandard;
  guards?: GuardTeam;
}

/** A page parameter. If its data may still be loading, it is a signal. Read it with `toValue`. */
export type MaybeSignal<T extends object> = Signal<T> | T;

export function toValue<T extends object>(value: MaybeSignal<T>): T {
  return isSignal(value) ? value() : value;
}

/** Whether the school has too few guards. False until its staffing is loaded. */
export function isUnderstaffed({ people }: SchoolFigures): boolean {
  return !!people && !people.status;
}

export function studentsOf({ nextSemester, lastSemester }: SchoolFacts): Figure | undefined {
  return Number(nextSemester) ? nextSemester : (lastSemester ?? nextSemester);
}

/** Returns the number of students and staff, or undefined if one of them is unknown. */
export function peopleOf(school: SchoolFacts): number | undefined {
  const people = Number(studentsOf(school)) + Number(school.staffTotal);
  return Number.isNaN(people) ? undefined : people;
}

/**
 * Replaces `met` and the list for the school's own grade with data from the education bureau. Without a `rate`, `met`
 * is true.
 */
export function withBureauStandard(standard: EquipmentStandard, { rate, list }: BureauStandard): EquipmentStandard {
  const { schoolGrade } = standard;
  const children = list?.map(({ name, standardNum, realNum }): EquipmentStandardItem => ({
    equipment_name: name,
    number: standardNum,
    peizhi: realNum,
    school_grades: schoolGrade,
  }));
  const own = children && standard.list?.find(({ grade }) => sameId(grade, schoolGrade));
  return {
    ...standard,
    met: !(Number(rate) < 1),
    list: standard.list?.map((one) => (one === own ? { ...one, children } : one)),
  };
}
