/** The patrols of school police: signed in, logged and signed off. */
export const POLICE_PAGES = {
  PoliceSigninDetailPage: () => import('./sign-detail.page').then((m) => m.SignDetailPage),
  PoliceSigninQrscanPage: () => import('./signed-in.page').then((m) => m.SignedInPage),
  PoliceSigninRecordPage: () => import('./sign-months.page').then((m) => m.SignMonthsPage),
};
