import type { Piece } from '../../components/records/coloured-text.component';
import type { NavService } from '../../core/navigation/nav.service';
import type { Fact } from './facts.component';

/** A person or a club in the directory. The entries of each category have only some of these fields. */
export interface Entry {
  id: string;
  /** Member id, to load the children of a parent. */
  userId?: string;
  name?: string;
  photo?: string;
  gender?: string;
  mobile?: string;
  cardNum?: string;
  birthday?: number | string;
  /** Code of the ethnic group. */
  national?: string;
  locationOfAccount?: string;
  politicalAspects?: string;

  /** The student number. */
  studentId?: string;
  gradeName?: string;
  className?: string;
  entranceTime?: number | string;
  entranceType?: string;
  studyType?: string;
  address?: string;

  staffType?: string;
  jobState?: string;

  workUnit?: string;

  education?: string;
  nativePlace?: string;
  jobPosition?: string;
  job?: string;
  /** Result of the police check of a resident. */
  politicalReview?: string;

  logo?: string;
  manager?: string;
  personCount?: number;
  createTime?: number | string;
  content?: string;
}

/** The content of a search result, besides the name. */
export interface Summary {
  picture?: string;
  lines: readonly (string | readonly Piece[])[];
  /** Text at the end of the row. */
  end?: string;
  /** Tag above `end`. */
  badge?: string;
}

/** A category of the directory: one kind of person, or the clubs. */
export interface Category {
  /** Beginning of the category's page names. */
  page: 'Student' | 'Parent' | 'Staff' | 'Stayed' | 'League';
  permission: string;
  title: string;
  countLabel: string;
  unit: '人' | '个';
  icon: string;
  /** URL for a search by name. */
  listUrl: string;
  /** URL for the total number. The default is `listUrl`. */
  countUrl?: string;

  searchTitle: string;
  placeholder: string;
  /** In pixels. 0 if rows differ in height. */
  rowHeight: number;
  summary: (entry: Entry) => Summary;
  open: (nav: NavService, entry: Entry) => Promise<void>;
}

/** Describes how `DirectoryPersonPage` loads and shows the persons of a category. */
export interface PersonKind {
  title: string;
  /** The id of the person is appended. */
  url: string;
  linesUnderName?: (person: Entry) => readonly string[];
  sections: (person: Entry) => readonly { title: string; facts: readonly Fact[] }[];
}
