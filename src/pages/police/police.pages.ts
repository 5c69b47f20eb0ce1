/** The patrols of school police: signed in, logged and signed off, and what is reported of them each month. */
export const POLICE_PAGES = {
  PoliceSigninPage: () => import('./sign-list.page').then((m) => m.SignListPage),
  PoliceSigninAddPage: () => import('./patrol-log.page').then((m) => m.PatrolLogPage),
};
