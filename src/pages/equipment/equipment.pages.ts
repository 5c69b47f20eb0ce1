export const EQUIPMENT_PAGES = {
  EquipmentListPage: () => import('./equipment-list.page').then((m) => m.EquipmentListPage),
};
