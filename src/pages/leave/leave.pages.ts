/**
 * Maps page names to lazily imported page classes, so that the code of a page is loaded when it's
 * needed; three names share the list page and differ just in the preset value of its kind input.
 */
const list = () => import('./leave-list.page').then((m) => m.LeaveListPage);

/** Leave of pupils: parents apply for it, head teachers decide on it. */
export const LEAVE_PAGES = {
  LeavePage: { page: list, preset: { kind: 'own' } },
  LeaveApprovalPage: { page: list, preset: { kind: 'approval' } },
  LeaveTodoPage: { page: list, preset: { kind: 'todo' } },
  LeaveAddPage: () => import('./leave-add.page').then((m) => m.LeaveAddPage),
  LeaveDetailPage: () => import('./leave-detail.page').then((m) => m.LeaveDetailPage),
  LeaveApprovalDetailPage: () => import('./leave-approval-detail.page').then((m) => m.LeaveApprovalDetailPage),
  LeaveModalPage: () => import('./leave-modal.page').then((m) => m.LeaveModalPage),
};
