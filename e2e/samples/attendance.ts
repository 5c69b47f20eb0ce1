/**
 * Provides sample parameters for attendance pages, kept apart for groups and for a teacher. The
 * student and staff details share one month, and leave is a copy of late with another title and
 * type, so a field added to late reaches both.
 */
const month = '2026-12-10T00:00:00.000Z';
const late = { view: 'month', date: month, month, title: '迟到', count: 3, type: '2' };
const leave = { ...late, title: '请假', type: '6' };

export const groups: Record<string, object> = {
  AttendancePunchStudentFollowPage: {
    groups: {
      followed: [{ id: 'primary-class-1', label: '一年级1班', count: 10, followId: 'follow-1' }],
      others: [{ id: 'primary-class-2', label: '一年级2班' }],
    },
  },
  AttendancePunchStudentDetailPage: { viewData: { ...late, classId: 'primary-class-1', className: '一年级1班' } },
  AttendancePunchStaffDetailPage: { viewData: { ...leave, classId: 'primary-department-3', className: '安全办公室' } },
};

/** The page is empty for the principal, who doesn't follow any class yet. */
export const teacher: Record<string, object> = { AttendancePunchStudentPage: {} };
