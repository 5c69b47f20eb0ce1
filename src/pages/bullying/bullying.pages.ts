/**
 * Maps page names to functions that import a page on demand, so no page is loaded before its
 * function runs. Adding and editing share one loader, because both names open the same form.
 */
const form = () => import('./report-form.page').then((m) => m.BullyingReportFormPage);

export const BULLYING_PAGES = {
  BullyingPage: () => import('./list.page').then((m) => m.BullyingListPage),
  BullyingTodoPage: () => import('./todo.page').then((m) => m.BullyingTodoPage),
  BullyingAddPage: form,
  BullyingEditPage: form,
  BullyingDetailPage: () => import('./detail.page').then((m) => m.BullyingDetailPage),
  BullyingHistoryPage: () => import('./history.page').then((m) => m.BullyingHistoryPage),
  BullyingSearchPage: () => import('./search.page').then((m) => m.BullyingSearchPage),
};
