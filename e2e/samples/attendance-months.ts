/** The id contains a school day, because other days have no punches. */
const punch = 'primary-class-1-pupil-4.2026-12-31.1';

/**
 * Both entries concern the same pupil and day as punch, so a new day or pupil has to be changed in
 * all these places.
 */
export const months: Record<string, object> = {
  AttendancePunchDetailPage: { id: punch },
  AttendancePunchPersonalPage: {
    userData: {
      domainUserId: 'primary-class-1-pupil-4',
      name: '顾俊杰',
      profile: {},
      className: '一年级1班',
      signTime: '2026-12-31',
      orgId: 'primary-class-1',
      bindType: '0',
    },
  },
};

/**
 * relation holds the id of one of the children in domainData, here child-1, so the two must agree.
 */
export const mother: Record<string, object> = {
  AttendancePunchChildPage: {},
  AttendancePunchChildRelationPage: {
    relation: 'child-1',
    domainData: [
      { id: 'child-1', name: '顾俊杰', gradeName: '一年级', className: '1班' },
      { id: 'child-2', name: '顾思琪', gradeName: '三年级', className: '1班' },
    ],
  },
  AttendancePunchDetailPage: { id: punch },
};
