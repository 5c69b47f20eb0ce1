import type { Piece } from '../../components/coloured-text.component';
import type { NavService } from '../../core/navigation/nav.service';
import type { Fact } from './facts.component';

/** A person or a club in the directory. Each category has some of these fields. `dayOf` reads the dates. */
export interface Entry {
  id: string;
  /** Member id. */
  userId?: string;
  name?: string;
  photo?: string;
  gender?: string;
  mobile?: string;
  cardNum?: string;
  birthday?: number | string;
  /** A code, like all fields that are converted to text with `labelOf`. */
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

/** What a search result shows besides the name. */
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
  right: string;
  title: string;
  /** Label and unit of the total number. */
  countLabel: string;
  unit: '人' | '个';
  icon: string;
  /** Request that searches by name. */
  listUrl: string;
  /** Request for the total number, if it isn't `listUrl`. */
  countUrl?: string;

  search: string;
  placeholder: string;
  /** In pixels. 0 if rows differ in height. */
  rowHeight: number;
  summary: (entry: Entry) => Summary;
  open: (nav: NavService, entry: Entry) => Promise<void>;
}

/** Describes how the details of a person are loaded and shown. */
export interface PersonKind {
  title: string;
  /** The id of the person is appended. */
  url: string;
  /** Lines under the name. */
  about?: (person: Entry) => readonly string[];
  sections: (person: Entry) => readonly { title: string; facts: readonly Fact[] }[];
}
