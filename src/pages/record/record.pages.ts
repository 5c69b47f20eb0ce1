/**
 * Maps page names to loaders and preset inputs, so that one component serves several kinds of
 * record. Each loader is a function around a dynamic import, so a page's code is fetched only when
 * its loader is called.
 */
const report = () => import('./record-report.page').then((m) => m.RecordReportPage);
const detail = () => import('./record-detail.page').then((m) => m.RecordDetailPage);
const history = () => import('./record-history.page').then((m) => m.RecordHistoryPage);
const todo = () => import('./record-todo.page').then((m) => m.RecordTodoPage);
const list = () => import('./record-list.page').then((m) => m.RecordListPage);
const names = () => import('./dispute-names.page').then((m) => m.DisputeNamesPage);

/**
 * The keys of a preset must match input names of the page, such as `kind` and `quick`.
 */
const danger = { kind: 'danger' };
const repair = { kind: 'repair' };
const dispute = { kind: 'dispute' };

/**
 * Other code builds many of these names from a kind's `pagePrefix` and an ending such as
 * 'ReportPage' or 'DetailQuickPage'. Renaming a key here without changing the prefix or the ending
 * breaks that navigation.
 */
export const RECORD_PAGES = {
  DangerReportPage: { page: report, preset: danger },
  DangerReportQuickPage: { page: report, preset: { ...danger, quick: true } },
  DangerDetailPage: { page: detail, preset: danger },
  DangerDetailQuickPage: { page: detail, preset: { ...danger, quick: true } },
  DangerHistoryPage: { page: history, preset: danger },
  DangerTodoPage: { page: todo, preset: danger },
  DangerListPage: { page: list, preset: danger },

  RepairReportPage: { page: report, preset: repair },
  RepairReportQuickPage: { page: report, preset: { ...repair, quick: true } },
  RepairDetailPage: { page: detail, preset: repair },
  RepairDetailQuickPage: { page: detail, preset: { ...repair, quick: true } },
  RepairHistoryPage: { page: history, preset: repair },
  RepairTodoPage: { page: todo, preset: repair },
  RepairListPage: { page: list, preset: repair },

  DisputeReportPage: { page: report, preset: dispute },
  DisputeTypePage: { page: names, preset: { of: 'type' } },
  DisputeRelationPage: { page: names, preset: { of: 'relation' } },
  DisputeDetailPage: { page: detail, preset: dispute },
  // This page serves disputes only, so it needs no preset and the entry is just the loader.
  DisputeDetailMinePage: () => import('./dispute-mine.page').then((m) => m.DisputeMinePage),
  DisputeHistoryPage: () => import('./dispute-history.page').then((m) => m.DisputeHistoryPage),
  DisputeTodoPage: { page: todo, preset: dispute },
  DisputeListPage: { page: list, preset: dispute },
};
