export const MESSAGE_PAGES = {
  AlarmNotifyPage: () => import('./alarm-notify.page').then((m) => m.AlarmNotifyPage),
  MessagePage: () => import('./message.page').then((m) => m.MessagePage),
  NotificationPage: () => import('./notification.page').then((m) => m.NotificationPage),
  NotificationDetailPage: () => import('./notification-detail.page').then((m) => m.NotificationDetailPage),
};
