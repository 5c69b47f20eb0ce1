/**
 * Maps page names to functions that import the page on demand. The summary, follow and detail
 * pages serve both classes and departments: two names share one import and differ only in
 * `preset`, whose `kind` is a key that `kindOf` accepts.
 */
const summary = () => import('./group-summary.page').then((m) => m.GroupSummaryPage);
const follow = () => import('./group-follow.page').then((m) => m.GroupFollowPage);
const status = () => import('./group-status.page').then((m) => m.GroupStatusPage);

const classes = { kind: 'class' };
const departments = { kind: 'department' };

/**
 * `GroupSummaryPage` builds the follow and detail names from "Student" or "Staff", so those names
 * must keep this pattern.
 */
export const ATTENDANCE_PAGES = {
  AttendancePunchStudentPage: { page: summary, preset: classes },
  AttendancePunchStudentFollowPage: { page: follow, preset: classes },
  AttendancePunchStudentDetailPage: { page: status, preset: classes },

  AttendancePunchStaffPage: { page: summary, preset: departments },
  AttendancePunchStaffFollowPage: { page: follow, preset: departments },
  AttendancePunchStaffDetailPage: { page: status, preset: departments },

  AttendancePunchRulePage: () => import('./punch-rule.page').then((m) => m.PunchRulePage),
  AttendancePunchPersonalPage: () => import('./punch-personal.page').then((m) => m.PunchPersonalPage),
  AttendancePunchChildPage: () => import('./punch-child.page').then((m) => m.PunchChildPage),
  AttendancePunchChildRelationPage: () => import('./punch-child-relation.page').then((m) => m.PunchChildRelationPage),
  AttendancePunchDetailPage: () => import('./punch-detail.page').then((m) => m.PunchDetailPage),
};
