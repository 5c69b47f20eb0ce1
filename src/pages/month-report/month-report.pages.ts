/**
 * Maps page names to loaders. Each dynamic import runs only when its loader is called, so
 * importing this map doesn't load the pages.
 */
export const MONTH_REPORT_PAGES = {
  SafetyMonthReportPage: () => import('./month-report-list.page').then((m) => m.MonthReportListPage),
  MonthReportAddPage: () => import('./month-report-add.page').then((m) => m.MonthReportAddPage),
  MonthReportSelectPage: () => import('./month-report-select.page').then((m) => m.MonthReportSelectPage),
  MonthReportDetailPage: () => import('./month-report-detail.page').then((m) => m.MonthReportDetailPage),
};
