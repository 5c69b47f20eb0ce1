/**
 * Maps the page names used for navigation to functions that import the page on demand, so a page's
 * code isn't loaded before its function is called.
 */
export const ROLL_CALL_PAGES = {
  StudentCheckListPage: () => import('./roll-call-list.page').then((m) => m.RollCallListPage),
  StudentCheckAddPage: () => import('./new-roll-call.page').then((m) => m.NewRollCallPage),
  StudentCheckEditPage: () => import('./roll-call-edit.page').then((m) => m.RollCallEditPage),
  StudentCheckDetailPage: () => import('./roll-call-detail.page').then((m) => m.RollCallDetailPage),
  StudentCheckStatisticsPage: () => import('./statistics.page').then((m) => m.RollCallStatisticsPage),
};
