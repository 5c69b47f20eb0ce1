/**
 * Maps page names to lazy imports. Adding and editing share one form, which the preset `existing`
 * switches from its default to editing.
 */
const form = () => import('./report-form.page').then((m) => m.ReportFormPage);

/** Monthly work reports of school police. */
export const POLICE_REPORT_PAGES = {
  PoliceWorkingRecordPage: () => import('./report-list.page').then((m) => m.ReportListPage),
  PoliceWorkingAddPage: form,
  PoliceWorkingDetailPage: () => import('./report-detail.page').then((m) => m.ReportDetailPage),
  PoliceWorkingEditPage: { page: form, preset: { existing: true } },
};
