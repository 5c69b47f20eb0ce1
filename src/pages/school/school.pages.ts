/**
 * Maps page names to lazy imports, so a page's code loads on demand.
 */
export const SCHOOL_PAGES = {
  SchoolSelectListPage: () => import('./station/school-select-list.page').then((m) => m.SchoolSelectListPage),
  SchoolFollowListPage: () => import('./station/school-follow-list.page').then((m) => m.SchoolFollowListPage),
};
