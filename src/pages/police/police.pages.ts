/** The patrols of school police, from sign-in to sign-off. */
export const POLICE_PAGES = {
  // The keys are the names used for navigation. Each page's code is imported when its function is
  // called.
  PoliceSigninPage: () => import('./sign-list.page').then((m) => m.SignListPage),
  PoliceSigninQrscanPage: () => import('./signed-in.page').then((m) => m.SignedInPage),
  // Also serves existing records, as long as they aren't signed off.
  PoliceSigninAddPage: () => import('./patrol-log.page').then((m) => m.PatrolLogPage),
  PoliceSigninDetailPage: () => import('./sign-detail.page').then((m) => m.SignDetailPage),
  PoliceSigninRecordPage: () => import('./sign-months.page').then((m) => m.SignMonthsPage),
};
