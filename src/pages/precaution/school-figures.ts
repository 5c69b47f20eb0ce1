import { isSignal, type Signal } from '@angular/core';
import { sameId } from '../../core/texts/texts';

/** Some numbers arrive as texts. */
export type Figure = number | string;

export interface SchoolFacts {
  name?: string;
  /** The students of either semester. */
  nextSemester?: Figure;
  lastSemester?: Figure;
  /** Those who board. */
  residentStudent?: Figure;
  staffTotal?: Figure;
}

/** A number of people under its name: `studentsSelect` tells whether it counts, the others between what it may lie. */
export type Bound<Name extends string> = Partial<
  Record<`${Name}Select`, boolean> & Record<`${Name}Logic`, string> & Record<`${Name}Min` | `${Name}Max`, Figure>
>;

/** Which schools are of a grade, by all their people and by their boarders. */
export type GradeCriterion = { schoolGrades?: Figure } & Bound<'students'> & Bound<'boardingStudents'>;

/** What security staff the school must have, and has. */
export interface PeopleStandard {
  /** Whether it has enough. */
  status?: boolean;
  schoolGrades?: Figure;
  /** What its grade requires, in words. */
  patrolInfo?: string;
  fulltimeParolNum?: Figure;
  parttimeParolNum?: Figure;
}

/** What equipment the schools of each grade must have, and this one has. */
export interface EquipmentStandard {
  /** Whether it has enough. */
  met: boolean;
  schoolGrade?: Figure;
  group?: GradeCriterion[];
  list?: { grade?: Figure; children?: EquipmentStandardItem[] }[];
}

export interface EquipmentStandardItem {
  equipment_name?: string;
  number?: Figure;
  /** What the school has, if it is of this grade. */
  peizhi?: Figure;
  school_grades?: Figure;
}

/** The equipment standard that the school's bureau has set. */
export interface BureauStandard {
  /** How much of it the school has; 1 is all. */
  rate?: number;
  list?: { name?: string; standardNum?: Figure; realNum?: Figure }[];
}

/** The school's security guards in numbers. */
export interface GuardTeam {
  groupname?: string;
  /** Full-time and part-time. */
  peopletotal?: Figure;
  peoplenostate?: Figure;
  belowAge?: Figure;
  gwNum?: Figure;
}

/** What is known of the school so far. Whatever is missing hasn't arrived: a number then reads "-", and no mark shows. */
export interface SchoolFigures {
  facts?: SchoolFacts;
  people?: PeopleStandard;
  equipment?: EquipmentStandard;
  guards?: GuardTeam;
}

/**
 * What one page hands to the next: `readonly figures = input<Live<SchoolFigures>>({})`, read by `now(this.figures())`.
 * As a signal it goes on bringing what arrives while the next page is open already; a plain record does as well.
 */
export type Live<T extends object> = Signal<T> | T;

export function now<T extends object>(live: Live<T>): T {
  return isSignal(live) ? live() : live;
}

/** Nothing is said of a school as long as its staffing isn't known. */
export function isUnderstaffed({ people }: SchoolFigures): boolean {
  return !!people && !people.status;
}

export function studentsOf({ nextSemester, lastSemester }: SchoolFacts): Figure | undefined {
  return Number(nextSemester) ? nextSemester : (lastSemester ?? nextSemester);
}

/** Pupils and staff; half of the sum would mislead. */
export function peopleOf(school: SchoolFacts): number | undefined {
  const people = Number(studentsOf(school)) + Number(school.staffTotal);
  return Number.isNaN(people) ? undefined : people;
}

/** The bureau's list takes the place of the general one for the school's own grade. */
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
