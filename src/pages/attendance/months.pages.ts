/** What single persons did, and how a rule was kept. */
export const ATTENDANCE_MONTH_PAGES = {
  AttendancePunchRulePage: () => import('./punch-rule.page').then((m) => m.PunchRulePage),
  AttendancePunchPersonalPage: () => import('./punch-personal.page').then((m) => m.PunchPersonalPage),
  AttendancePunchChildPage: () => import('./punch-child.page').then((m) => m.PunchChildPage),
  AttendancePunchChildRelationPage: () => import('./punch-child-relation.page').then((m) => m.PunchChildRelationPage),
  AttendancePunchDetailPage: () => import('./punch-detail.page').then((m) => m.PunchDetailPage),
};
