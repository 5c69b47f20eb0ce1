const criterion = { schoolGrades: 4, studentsSelect: true, studentsLogic: 'LT', studentsMax: 100 };
const helmet = { equipment_name: '防暴头盔', number: 4, peizhi: 2, school_grades: '4' };
const figures = {
  facts: { name: '临江区实验小学', nextSemester: 60, staffTotal: 14, residentStudent: 12 },
  people: { status: false, schoolGrades: '4', patrolInfo: '专职保安人员4人及以上' },
  equipment: { met: false, schoolGrade: '4', group: [criterion], list: [{ grade: 4, children: [helmet] }] },
  guards: { peopletotal: '3', peoplenostate: '2' },
};

export const precaution: Record<string, object> = {
  PrecautionPeopleGroupPage: { figures },
  PrecautionPeopleTeamPage: { id: '2', groupname: '护校安全值班小组' },
  PrecautionPeopleSecurityPage: { figures },
  PrecautionPeopleDetailPage: {
    data: { name: '冯保国', age: '61', state: '3', post: '夜班保安', phone: '13700000301' },
  },
  PrecautionPeopleQualificationPage: { figures },
  PrecautionEquipmentQualificationPage: { figures },
};
