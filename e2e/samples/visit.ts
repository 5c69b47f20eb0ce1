/**
 * Gives sample parameters for the visit pages, in one set for a mother and one for a teacher.
 */
export const mother: Record<string, object> = {
  AccessManagementPage: {},
  AccessManagementAddPage: { obj: { id: 'visit-6', intervieweeMobile: '13800000002', name: '方静怡' } },
  AccessManagementDetailPage: { id: 'visit-6' },
  AccessManagementStatusPage: { accData: { id: 'visit-1' } },
};
/**
 * The teacher's `AccessStaffDetailPage` gets 'visit-1', which is also in the mother's status
 * sample.
 */
export const teacher: Record<string, object> = {
  AccessStaffPage: {},
  AccessStaffTodoPage: {},
  AccessStaffAddPage: {},
  AccessShareDetailPage: { id: 'visit-12' },
  AccessStaffDetailPage: { id: 'visit-1' },
  AccessInviteDetailPage: { id: 'visit-11' },
};
