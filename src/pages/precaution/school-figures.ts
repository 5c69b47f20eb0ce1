import { isSignal, type Signal } from '@angular/core';
import { sameId } from '../../core/texts/texts';

/** A number, which some services send as text. */
export type Figure = number | string;

/** The school's numbers of people. `nextSemester` and `lastSemester` are numbers of students. */
export interface SchoolFacts {
  name?: string;
  nextSemester?: Figure;
  lastSemester?: Figure;
  /** The number of boarders. */
  residentStudent?: Figure;
  staffTotal?: Figure;
}

/**
 * A condition for a number of people. `Bound<'students'>` applies if `studentsSelect` is true.
 * `studentsLogic` is the comparison with `studentsMax`, such as "GTE". Only "RANGE" uses `studentsMin`, too.
 */
export type Bound<Name extends string> = Partial<
  Record<`${Name}Select`, boolean> & Record<`${Name}Logic`, string> & Record<`${Name}Min` | `${Name}Max`, Figure>
>;

/** A grade, and the numbers of people (`students`, including staff) and boarders that schools of this grade have. */
export type GradeCriterion = { schoolGrades?: Figure } & Bound<'students'> & Bound<'boardingStudents'>;

/** The guards that the school must have, and the numbers of its guards. */
export interface PeopleStandard {
  /** Whether the school meets the standard. */
  status?: boolean;
  schoolGrades?: Figure;
  /** The requirement for the school's grade in words. */
  patrolInfo?: string;
  fulltimeParolNum?: Figure;
  parttimeParolNum?: Figure;
}

/** The equipment that schools of each grade must have, and the equipment of this school. */
export interface EquipmentStandard {
  met: boolean;
  schoolGrade?: Figure;
  group?: GradeCriterion[];
  list?: { grade?: Figure; children?: EquipmentStandardItem[] }[];
}

export interface EquipmentStandardItem {
  equipment_name?: string;
  number?: Figure;
  /** The number that the school has. Only valid if `school_grades` is the school's own grade. */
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

/** Data about the school. Data that isn't loaded yet is shown as "-", and causes no warning. */
export interface SchoolFigures {
  facts?: SchoolFacts;
  people?: PeopleStandard;
  equipment?: EquipmentStandard;
  guards?: GuardTeam;
}

/**
 * A page parameter that may still be loading: `readonly figures = input<MaybeSignal<SchoolFigures>>({})`, read by
 * `toValue(this.figures())`. With a signal, the opened page also gets data that arrives later.
 */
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
 * Replaces the list for the school's own grade with the list of the education bureau, and sets `met`. Without a `rate`,
 * `met` is true.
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
