const userSelect = () => import('./user-select.page').then((m) => m.UserSelectPage);

export const PICKER_PAGES = {
  AreaSelectPage: () => import('./area-select.page').then((m) => m.AreaSelectPage),
  UserSelectPage: userSelect,
  PatrolUserSelectPage: userSelect,
  bullyingUserPage: { page: userSelect, preset: { bullying: true } },
  FilterModalPage: () => import('./filter-modal.page').then((m) => m.FilterModalPage),
  CommentModalPage: () => import('./comment-modal.page').then((m) => m.CommentModalPage),
  ShareModalPage: () => import('./share-modal.page').then((m) => m.ShareModalPage),
};
