/**
 * Gives sample parameters for the dispute pages, keyed by page name, with a second set for a
 * teacher.
 */
export const disputes: Record<string, object> = {
  DisputeReportPage: { area: { id: 'primary-area-4', name: '102教室' } },
  DisputeDetailPage: { id: 'dispute-5' },
  DisputeDetailMinePage: { id: 'dispute-1' },
  DisputeHistoryPage: { id: 'dispute-4' },
};

/** Teachers see only their own reports. */
export const teacher: Record<string, object> = { DisputeListPage: {}, DisputeDetailMinePage: { id: 'dispute-7' } };
