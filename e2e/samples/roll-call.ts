/**
 * Gives sample parameters for a teacher's roll-call pages.
 */
const id = 'roll-call-1';

export const teacher: Record<string, object> = {
  StudentCheckAddPage: { classId: 'primary-class-1' },
  StudentCheckDetailPage: { id, timeTypeId: 1 },
  StudentCheckEditPage: { id },
};
