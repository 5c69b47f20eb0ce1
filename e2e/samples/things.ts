/**
 * Gives sample parameters for the precaution pages about equipment and techniques. Two devices
 * share the same counts and places, and the device, problem and scrap pages are built from them.
 * In the counts, 9 + 2 + 1 = 12, and the rate is 2 / 12 in percent.
 */
const counts = { total: 12, used: 9, faulty: 2, expired: 1, rate: 16.7 };
const places = [
  { areaId: 'primary-area-1', name: '教学楼/一楼', counts },
  { name: '-', counts: { total: 1, used: 1, faulty: 0, expired: 0, rate: 0 } },
];
/** Made by the app itself, these have no gaps: a record without an id is left whole. */
const extinguishers = { name: '干粉灭火器', counts, places };
/**
 * The problem page lists this object without an id, while the device page gets a copy with an id
 * added.
 */
const cameras = { name: '高清摄像头', counts, places };

const lamps = { id: 'primary-kept-5', areaId: 'primary-basement', areaName: '-1层' };
/**
 * The device page replaces the area with 'primary-area-2', and the problem page keeps this one.
 */
const camera = { id: 'primary-device-3', areaId: 'primary-area-22' };

export const things: Record<string, object> = {
  PrecautionEquipmentGroupPage: { figures: { equipment: { met: false } } },
  PrecautionEquipmentStatusPage: { id: 'SECURITY', name: '安保器材配备', figures: { equipment: { met: false } } },
  PrecautionEquipmentDevicePage: { device: { id: 'primary-device-1', ...extinguishers } },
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
