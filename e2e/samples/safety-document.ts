export const documents: Record<string, object> = {
  SafetyDocumentDetailPage: { id: 1 },
  ContingencyPlanDetailPage: { id: 1 },
};

/** Teachers may read the plans, but none of their parts. */
export const teacher: Record<string, object> = {
  ContingencyPlanDetailPage: { id: 1 },
};
