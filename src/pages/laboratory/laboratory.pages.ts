import { deployment } from '../../core/deployment';

/** Pages of features that are on trial. */
const PAGES = {
  LaboratoryPage: () => import('./laboratory.page').then((m) => m.LaboratoryPage),
  SocketPage: () => import('./one-key-alarm.page').then((m) => m.OneKeyAlarmPage),
  SocketMessagePage: () => import('./alarm-confirmation.page').then((m) => m.AlarmConfirmationPage),
  BroadcastLivePage: () => import('./live-talk.page').then((m) => m.LiveTalkPage),
  RecordsManagePage: () => import('./records.page').then((m) => m.RecordsPage),
};

/** Empty in production, so that the launcher can't open these pages. */
export const LABORATORY_PAGES = deployment.isProdution ? ({} as typeof PAGES) : PAGES;
