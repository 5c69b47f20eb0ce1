/** An article, a film and a sound. */
export const education: Record<string, object> = {
  LegalEducationDetailPage: { id: 1 },
  LegalClassroomSubjectPage: { id: 101 },
  LegalClassroomDetailPage: { id: 2 },
};

export const parent: Record<string, object> = {
  LegalEducationListPage: {},
  LegalClassroomDetailPage: { id: 6 },
};
