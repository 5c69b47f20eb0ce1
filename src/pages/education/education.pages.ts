const resource = () => import('./resource.page').then((m) => m.ResourcePage);

/** Lessons on safety: the library, and what each grade learns from week to week. */
export const EDUCATION_PAGES = {
  LegalEducationListPage: () => import('./library.page').then((m) => m.LibraryPage),
  LegalEducationDetailPage: resource,
  LegalClassroomListPage: () => import('./weekly-lessons.page').then((m) => m.WeeklyLessonsPage),
  LegalClassroomSubjectPage: () => import('./lesson.page').then((m) => m.LessonPage),
  LegalClassroomDetailPage: resource,
};
