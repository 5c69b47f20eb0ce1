const order = () => import('./order.page').then((m) => m.VisitOrderPage);

/** Visits: of those who come, of those who are visited, and at the gate. */
export const VISIT_PAGES = {
  AccessManagementDetailPage: { page: order, preset: { by: 'visitor' } },
  AccessManagementStatusPage: () => import('./result.page').then((m) => m.VisitResultPage),
  AccessStaffDetailPage: { page: order, preset: { by: 'host' } },
  AccessInviteDetailPage: { page: order, preset: { by: 'inviter' } },
};
