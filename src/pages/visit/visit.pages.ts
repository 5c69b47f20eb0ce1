/**
 * Maps page names to functions that import the component, so that a page's code is fetched when it
 * is asked for. Several names can share one component: their `preset` gives it different input
 * values, such as the `kind` of a list or the `viewer` of an order.
 */
const list = () => import('./list.page').then((m) => m.VisitListPage);
const form = () => import('./form.page').then((m) => m.VisitFormPage);
const order = () => import('./order.page').then((m) => m.VisitOrderPage);

/** `AccessManagement…` are the pages of visitors, `AccessStaff…` those of hosts. */
export const VISIT_PAGES = {
  AccessManagementPage: { page: list, preset: { kind: 'own' } },
  AccessManagementAddPage: form,
  AccessManagementDetailPage: { page: order, preset: { viewer: 'visitor' } },
  AccessManagementStatusPage: () => import('./result.page').then((m) => m.VisitResultPage),
  AccessStaffPage: { page: list, preset: { kind: 'staff' } },
  AccessStaffTodoPage: { page: list, preset: { kind: 'todo' } },
  AccessStaffAddPage: { page: form, preset: { invites: true } },
  AccessStaffDetailPage: { page: order, preset: { viewer: 'host' } },
  AccessInviteDetailPage: { page: order, preset: { viewer: 'inviter' } },
  // Has no preset, so whoever opens it must supply the required `id`.
  AccessShareDetailPage: () => import('./share.page').then((m) => m.VisitSharePage),
  AccessRecordPage: () => import('./access-records.page').then((m) => m.AccessRecordsPage),
  AccessRecordDetailPage: () => import('./access-record-detail.page').then((m) => m.AccessRecordDetailPage),
};
