const resource = () => import('./resource.page').then((m) => m.ResourcePage);

/** The safety education library, and the weekly safety lessons of each grade. */
export const EDUCATION_PAGES = {
  LegalEducationListPage: () => import('./library.page').then((m) => m.LibraryPage),
  LegalEducationDetailPage: resource,
  LegalClassroomListPage: () => import('./weekly-lessons.page').then((m) => m.WeeklyLessonsPage),
  LegalClassroomSubjectPage: () => import('./lesson.page').then((m) => m.LessonPage),
  LegalClassroomDetailPage: resource,
};
