/**
 * Maps page names to functions that import a page's code only when called. Three entries share one
 * loader, and `bullyingUserPage` pairs it with a preset for the page's `bullying` input.
 */
const userSelect = () => import('./pickers/user-select.page').then((m) => m.UserSelectPage);

export const PICKER_PAGES = {
  AreaSelectPage: () => import('./pickers/area-select.page').then((m) => m.AreaSelectPage),
  UserSelectPage: userSelect,
  PatrolUserSelectPage: userSelect,
  bullyingUserPage: { page: userSelect, preset: { bullying: true } },
  FilterModalPage: () => import('./filters/filter-modal.page').then((m) => m.FilterModalPage),
  CommentModalPage: () => import('./comments/comment-modal.page').then((m) => m.CommentModalPage),
  ShareModalPage: () => import('./records/share-modal.page').then((m) => m.ShareModalPage),
};
