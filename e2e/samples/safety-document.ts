export const documents: Record<string, object> = {
  SafetyDocumentDetailPage: { id: 1 },
  ContingencyPlanDetailPage: { id: 1 },
};

/** Reads the plans, but none of their parts. */
export const teacher: Record<string, object> = {
  ContingencyPlanDetailPage: { id: 1 },
};
