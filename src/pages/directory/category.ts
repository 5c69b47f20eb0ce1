import type { Piece } from '../../components/coloured-text.component';
import type { NavService } from '../../core/navigation/nav.service';
import type { Fact } from './facts.component';

/** A person or a club as the school keeps them: each category has some of these fields. Times are as `dayOf` reads them. */
export interface Entry {
  id: string;
  /** The member id. */
  userId?: string;
  name?: string;
  photo?: string;
  gender?: string;
  mobile?: string;
  cardNum?: string;
  birthday?: number | string;
  /** A code, as are the other fields that are looked up in a table. */
  national?: string;
  locationOfAccount?: string;
  politicalAspects?: string;

  /** The number of a student. */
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
  /** What the police found out about a resident. */
  politicalReview?: string;

  logo?: string;
  manager?: string;
  personCount?: number;
  createTime?: number | string;
  content?: string;
}

/** What a row of the search shows, besides the name. */
export interface Summary {
  picture?: string;
  lines: readonly (string | readonly Piece[])[];
  /** Stands at the right end. */
  end?: string;
  /** Stands beside the name. */
  badge?: string;
}

/** One kind of people, or of groups, that a school's directory holds. */
export interface Category {
  /** Its pages are named after it. */
  page: 'Student' | 'Parent' | 'Staff' | 'Stayed' | 'League';
  /** Without it nobody reads any of this. */
  right: string;
  title: string;
  /** What the number of all is called, and what they are counted in. */
  counted: string;
  unit: '人' | '个';
  icon: string;
  /** Finds them by name. */
  listUrl: string;
  /** Answers how many there are, where the list isn't asked for it. */
  countUrl?: string;

  search: string;
  placeholder: string;
  /** In pixels; 0 where rows differ. */
  rowHeight: number;
  summary: (entry: Entry) => Summary;
  open: (nav: NavService, entry: Entry) => Promise<void>;
}

/** What is told of one person. */
export interface PersonKind {
  title: string;
  /** Ends in the id. */
  url: string;
  /** Under the name. */
  about?: (person: Entry) => readonly string[];
  sections: (person: Entry) => readonly { title: string; facts: readonly Fact[] }[];
}
