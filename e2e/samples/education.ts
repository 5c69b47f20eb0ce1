/**
 * Gives sample ids for the legal education pages; the classroom page gets a video or, for parents,
 * a sound.
 */
const ARTICLE = 1;
const VIDEO = 2;
const SOUND = 6;

export const education: Record<string, object> = {
  LegalEducationDetailPage: { id: ARTICLE },
  LegalClassroomSubjectPage: { id: 101 },
  LegalClassroomDetailPage: { id: VIDEO },
};

export const parent: Record<string, object> = {
  LegalEducationListPage: {},
  LegalClassroomDetailPage: { id: SOUND },
};
