/**
 * Maps page names to functions that import the page on demand. Both lists share one import and
 * differ in their preset `kind`.
 */
const list = () => import('./list.page').then((m) => m.SafetyDocumentListPage);

export const SAFETY_DOCUMENT_PAGES = {
  SafetyDocumentListPage: { page: list, preset: { kind: 'regulations' } },
  SafetyDocumentDetailPage: () => import('./regulation.page').then((m) => m.RegulationPage),
  ContingencyPlanListPage: { page: list, preset: { kind: 'plans' } },
  ContingencyPlanDetailPage: () => import('./contingency-plan.page').then((m) => m.ContingencyPlanPage),
};
