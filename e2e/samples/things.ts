const counts = { total: 12, used: 9, faulty: 2, expired: 1, rate: 16.7 };
const places = [
  { areaId: 'primary-area-1', name: '教学楼/一楼', counts },
  { name: '-', counts: { total: 1, used: 1, faulty: 0, expired: 0, rate: 0 } },
];
const extinguishers = { id: 'primary-device-1', name: '干粉灭火器', counts, places };
const cameras = { ...extinguishers, id: 'primary-device-2', name: '高清摄像头' };

export const lists: Record<string, object> = {
  PrecautionEquipmentGroupPage: { figures: { equipment: { met: false } } },
  PrecautionEquipmentStatusPage: { id: 'SECURITY', name: '安保器材配备', figures: { equipment: { met: false } } },
  PrecautionEquipmentDevicePage: { device: extinguishers },
  PrecautionEquipmentProblemPage: { list: [extinguishers] },
  PrecautionEquipmentScrapPage: { list: [extinguishers] },
  PrecautionTechniquesStatusPage: { id: 'MONITOR', name: '视频监控系统' },
  PrecautionTechniquesDevicePage: { device: cameras },
  PrecautionTechniquesProblemPage: { list: [cameras] },
};
