import type { GroupType } from './attendance.service';

/** The two kinds of groups: classes of students and departments of staff. */
export interface GroupKind {
  type: GroupType;
  /** Part of the names of pages. */
  page: 'Student' | 'Staff';
  /** Part of the paths of requests. */
  path: '' | 'Staff';
  permission: string;
  title: string;
  groupWord: string;
}

const KINDS = {
  class: { type: '0', page: 'Student', path: '', permission: 'studentAtt:*', title: '学生考勤', groupWord: '班级' },
  department: {
    type: '1',
    page: 'Staff',
    path: 'Staff',
    permission: 'staffAtt:*',
    title: '教职工考勤',
    groupWord: '部门',
  },
} as const satisfies Record<string, GroupKind>;

export function kindOf(name: keyof typeof KINDS): GroupKind {
  return KINDS[name];
}
