export const RELATION_PAGES = {
  AppSelectPage: () => import('./app-select.page').then((m) => m.AppSelectPage),
  MessageRelationModalPage: () => import('./message-relation-modal.page').then((m) => m.MessageRelationModalPage),
  ScanPage: () => import('./scan.page').then((m) => m.ScanPage),
  UserTaskPage: () => import('./user-task.page').then((m) => m.UserTaskPage),
};
