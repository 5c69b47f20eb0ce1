/**
 * Gives sample parameters for the month report and safety work pages. The key `patrol` in `data`
 * matches an id in `form.list`.
 */
export const monthReport: Record<string, object> = {
  SafetyMonthReportPage: {},
  MonthReportAddPage: {},
  MonthReportSelectPage: { data: [{ id: 'accident-type-1', name: '1.交通事故', checked: true }] },
  MonthReportDetailPage: { id: 'month-report-11' },
  SafetyWorkListPage: {},
  SafetyWorkDetailPage: {
    form: { startDate: '2026-12-14', endDate: '2026-12-27', list: [{ id: 'patrol', name: '安全巡查' }] },
    data: { patrol: 10 },
  },
};
