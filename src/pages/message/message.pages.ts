export const MESSAGE_PAGES = {
  NotificationPage: () => import('./notification.page').then((m) => m.NotificationPage),
};
