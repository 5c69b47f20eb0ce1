/**
 * Maps a page name to an import that runs only when called.
 */
export const ALARM_PAGES = {
  EmergencyContactPage: () => import('./alarm-contacts.page').then((m) => m.AlarmContactsPage),
};
