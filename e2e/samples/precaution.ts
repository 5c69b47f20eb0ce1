/**
 * Gives sample parameters for the precaution pages about people, equipment and techniques. The
 * samples are built from the inside out: `criterion` and `helmet` go into `figures`, and `counts`
 * goes into `places` and then into the two devices. Several samples refer to the same objects, so
 * changing one here changes each page that uses it.
 */
const criterion = { schoolGrades: 4, studentsSelect: true, studentsLogic: 'LT', studentsMax: 100 };
/**
 * The grade is the string '4' here and the number 4 in `criterion`, so a strict comparison of the
 * two fails.
 */
const helmet = { equipment_name: '防暴头盔', number: 4, peizhi: 2, school_grades: '4' };
const figures = {
  facts: { name: '临江区实验小学', nextSemester: 60, staffTotal: 14, residentStudent: 12 },
  people: { status: false, schoolGrades: '4', patrolInfo: '专职保安人员4人及以上' },
  equipment: { met: false, schoolGrade: '4', group: [criterion], list: [{ grade: 4, children: [helmet] }] },
  guards: { peopletotal: '3', peoplenostate: '2' },
};

/**
 * The numbers agree with each other: 9 + 2 + 1 = 12, and the rate is the faulty share in percent,
 * 2 / 12 = 16.7.
 */
const counts = { total: 12, used: 9, faulty: 2, expired: 1, rate: 16.7 };
const places = [
  { areaId: 'primary-area-1', name: '教学楼/一楼', counts },
  { name: '-', counts: { total: 1, used: 1, faulty: 0, expired: 0, rate: 0 } },
];
/*
 * `extinguishers` and `cameras` have no `id`, because the sweep removes values from records with an `id`. The app
 * computes these objects itself, so their values are never missing.
 */
const extinguishers = { name: '干粉灭火器', counts, places };
const cameras = { name: '高清摄像头', counts, places };

const lamps = { id: 'primary-kept-5', areaId: 'primary-basement', areaName: '-1层' };
/**
 * The problem page gets this object as it is. The device page gets a copy in 'primary-area-2',
 * because the `areaId` after the spread replaces this one.
 */
const camera = { id: 'primary-device-3', areaId: 'primary-area-22' };

export const precaution: Record<string, object> = {
  PrecautionPeopleGroupPage: { figures },
  PrecautionPeopleTeamPage: { id: '2', groupname: '护校安全值班小组' },
  PrecautionPeopleSecurityPage: { figures },
  PrecautionPeopleDetailPage: {
    data: { name: '冯保国', age: '61', state: '3', post: '夜班保安', phone: '13700000301' },
  },
  PrecautionPeopleQualificationPage: { figures },
  PrecautionEquipmentQualificationPage: { figures },

  PrecautionEquipmentGroupPage: { figures: { equipment: { met: false } } },
  PrecautionEquipmentStatusPage: { id: 'SECURITY', name: '安保器材配备', figures: { equipment: { met: false } } },
  PrecautionEquipmentDevicePage: { device: extinguishers },
  PrecautionEquipmentProblemPage: { list: [extinguishers] },
  PrecautionEquipmentScrapPage: { list: [extinguishers] },
  PrecautionEquipmentDeviceDetailPage: lamps,
  PrecautionEquipmentProblemDetailPage: lamps,
  PrecautionEquipmentScrapDetailPage: { id: 'primary-device-1', areaId: 'primary-area-18', areaName: '综合楼/二楼' },
  PrecautionTechniquesStatusPage: { id: 'MONITOR', name: '视频监控系统' },
  PrecautionTechniquesDevicePage: { device: { id: 'primary-device-3', ...cameras } },
  PrecautionTechniquesProblemPage: { list: [cameras] },
  PrecautionTechniquesDeviceDetailPage: { ...camera, areaId: 'primary-area-2' },
  PrecautionTechniquesProblemDetailPage: camera,
};
