const ledger = () => import('./ledger.page').then((m) => m.LedgerPage);

/** The upkeep of a school's drinking-water equipment, semester by semester. */
export const WATER_SAFETY_PAGES = {
  WaterSafetyListPage: () => import('./ledger-list.page').then((m) => m.LedgerListPage),
  WaterSafetyAddPage: ledger,
  WaterSafetyEditPage: ledger,
  WaterSafetyEquipPage: () => import('./maintenance.page').then((m) => m.MaintenancePage),
};
