/** Statistics on the safety work of a school. */
export const SAFETY_WORK_PAGES = {
  SafetyWorkListPage: () => import('./safety-work-list.page').then((m) => m.SafetyWorkListPage),
  SafetyWorkDetailPage: () => import('./safety-work-detail.page').then((m) => m.SafetyWorkDetailPage),
};
