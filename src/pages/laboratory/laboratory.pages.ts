import { deployment } from '../../core/deployment';

/** What is on trial. */
const PAGES = {
  LaboratoryPage: () => import('./laboratory.page').then((m) => m.LaboratoryPage),
  SocketPage: () => import('./one-key-alarm.page').then((m) => m.OneKeyAlarmPage),
  SocketMessagePage: () => import('./alarm-confirmation.page').then((m) => m.AlarmConfirmationPage),
  BroadcastLivePage: () => import('./live-talk.page').then((m) => m.LiveTalkPage),
  RecordsManagePage: () => import('./records.page').then((m) => m.RecordsPage),
};

/** In a production build no name opens them, whoever sends it. */
export const LABORATORY_PAGES = deployment.isProdution ? ({} as typeof PAGES) : PAGES;
