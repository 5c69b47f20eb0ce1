export const EQUIPMENT_PAGES = {
  EquipmentListPage: () => import('./equipment-list.page').then((m) => m.EquipmentListPage),
  EquipmentDetailPage: () => import('./equipment-detail.page').then((m) => m.EquipmentDetailPage),
  EquipmentSelectListPage: () => import('./equipment-select-list.page').then((m) => m.EquipmentSelectListPage),
  EquipmentCheckListPage: () => import('./equipment-check-list.page').then((m) => m.EquipmentCheckListPage),
  EquipmentAreaListPage: () => import('./equipment-area-list.page').then((m) => m.EquipmentAreaListPage),
};
