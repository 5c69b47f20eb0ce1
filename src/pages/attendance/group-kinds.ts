import type { GroupType } from './attendance.service';

/** Whose attendance is counted: the pupils of classes or the staff of departments. */
export interface GroupKind {
  type: GroupType;
  /** Stands in the names of its pages. */
  page: 'Student' | 'Staff';
  /** Stands in the service's paths. */
  path: '' | 'Staff';
  right: string;
  title: string;
  /** What a group is called. */
  word: string;
}

const KINDS = {
  class: { type: '0', page: 'Student', path: '', right: 'studentAtt:*', title: '学生考勤', word: '班级' },
  department: { type: '1', page: 'Staff', path: 'Staff', right: 'staffAtt:*', title: '教职工考勤', word: '部门' },
} as const satisfies Record<string, GroupKind>;

export function kindOf(name: keyof typeof KINDS): GroupKind {
  return KINDS[name];
}
