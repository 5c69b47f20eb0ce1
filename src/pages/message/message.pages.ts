export const MESSAGE_PAGES = {
  MessagePage: () => import('./message.page').then((m) => m.MessagePage),
  NotificationPage: () => import('./notification.page').then((m) => m.NotificationPage),
};
