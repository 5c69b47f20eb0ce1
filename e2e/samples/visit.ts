/** Visits, as the visitor and the host open them. */
export const mother: Record<string, object> = {
  AccessManagementDetailPage: { id: 'visit-6' },
  AccessManagementStatusPage: { accData: { id: 'visit-1' } },
};
export const teacher: Record<string, object> = {
  AccessStaffDetailPage: { id: 'visit-1' },
  AccessInviteDetailPage: { id: 'visit-11' },
};
