/**
 * Maps page names to functions that import a page's module on demand, so requesting a page by name
 * can load its code at that moment. The two announcement loaders are each shared by a plain entry
 * and a "My" entry, which adds the preset `mine: true`, so one component serves both names.
 */
const announcementList = () => import('./announcement/announcement-list.page').then((m) => m.AnnouncementListPage);
const announcementDetail = () =>
  import('./announcement/announcement-detail.page').then((m) => m.AnnouncementDetailPage);

export const MESSAGE_PAGES = {
  MessagePage: () => import('./message.page').then((m) => m.MessagePage),
  NotificationPage: () => import('./notification.page').then((m) => m.NotificationPage),
  NotificationDetailPage: () => import('./notification-detail.page').then((m) => m.NotificationDetailPage),
  AlarmNotifyPage: () => import('./alarm-notify.page').then((m) => m.AlarmNotifyPage),
  AnnouncementListPage: announcementList,
  AnnouncementMyListPage: { page: announcementList, preset: { mine: true } },
  AnnouncementDetailPage: announcementDetail,
  AnnouncementMyDetailPage: { page: announcementDetail, preset: { mine: true } },
  AnnouncementAddPage: () => import('./announcement/announcement-add.page').then((m) => m.AnnouncementAddPage),
  AnnouncementContactPage: () =>
    import('./announcement/announcement-contact.page').then((m) => m.AnnouncementContactPage),
};
