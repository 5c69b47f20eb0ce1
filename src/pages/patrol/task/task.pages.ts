/**
 * Maps page names to functions that import a page's code on demand. Areas, devices and risks share
 * one result page and one items page, and the passed pages open that same items page with a
 * preset.
 */
const result = () => import('./result.page').then((m) => m.PatrolResultPage);
const items = () => import('./items.page').then((m) => m.PatrolItemsPage);
const passed = { page: items, preset: { passed: true } };

export const PATROL_TASK_PAGES = {
  PatrolDetailPage: () => import('./detail.page').then((m) => m.PatrolDetailPage),
  PatrolProgressPage: () => import('./progress.page').then((m) => m.PatrolProgressPage),
  PatrolDeviceListPage: () => import('./device-list.page').then((m) => m.PatrolDeviceListPage),
  PatrolDeviceDetailPage: () => import('./device.page').then((m) => m.PatrolDevicePage),

  PatrolAreaCheckPage: result,
  PatrolDeviceCheckPage: result,
  PatrolResultCheckPage: result,

  PatrolAreaViewPage: items,
  PatrolDeviceViewPage: items,
  PatrolResultViewPage: items,
  PatrolAreaPassedPage: passed,
  PatrolDevicePassedPage: passed,
};
