const tasks = () => import('./task-list.page').then((m) => m.TaskListPage);

/** Inspections by the education bureau. */
export const BUREAU_PAGES = {
  BureauTodoPage: { page: tasks, preset: { todo: true } },
  BureauListPage: tasks,
  BureauTaskPage: () => import('./task.page').then((m) => m.TaskPage),
  BureauAttachmentListPage: () => import('./documents.page').then((m) => m.DocumentsPage),
  BureauAttachmentPage: () => import('./upload-documents.page').then((m) => m.UploadDocumentsPage),
  BureauDetailPage: () => import('./table.page').then((m) => m.TablePage),
  BureauCheckPage: () => import('./summary.page').then((m) => m.SummaryPage),
  BureauViewPage: () => import('./review.page').then((m) => m.ReviewPage),
};
