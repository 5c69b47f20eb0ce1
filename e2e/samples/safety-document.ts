export const documents: Record<string, object> = {
  SafetyDocumentDetailPage: { id: 1 },
  ContingencyPlanDetailPage: { id: 1 },
};

/** Teachers may read the text of a plan, but not its team, routes and equipment. */
export const teacher: Record<string, object> = {
  ContingencyPlanDetailPage: { id: 1 },
};
