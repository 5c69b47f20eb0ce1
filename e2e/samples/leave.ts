/**
 * Gives sample parameters for the leave pages, in one set for a mother and one for a teacher.
 */
export const mother: Record<string, object> = {
  LeavePage: {},
  LeaveAddPage: {},
  LeaveDetailPage: { id: 'leave-3' },
};
const granted = { id: 'leave-7', name: '顾雨桐', state: 'PASSED' };
export const teacher: Record<string, object> = {
  LeaveTodoPage: {},
  LeaveApprovalPage: {},
  LeaveApprovalDetailPage: { id: 'leave-1' },
  LeaveModalPage: { leave: granted },
};
