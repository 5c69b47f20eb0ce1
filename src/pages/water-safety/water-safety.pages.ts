/**
 * Maps page names to functions that import each page on call; adding and editing share one loader,
 * hence one class.
 */
const ledger = () => import('./ledger.page').then((m) => m.LedgerPage);

/** Ledgers: the maintenance records of drinking-water devices. */
export const WATER_SAFETY_PAGES = {
  WaterSafetyListPage: () => import('./ledger-list.page').then((m) => m.LedgerListPage),
  WaterSafetyAddPage: ledger,
  WaterSafetyEditPage: ledger,
  WaterSafetyEquipPage: () => import('./maintenance.page').then((m) => m.MaintenancePage),
};
