/**
 * Maps page names to imports that load their code on demand.
 */
export const CAMERA_PAGES = {
  MonitoringPage: () => import('./cameras.page').then((m) => m.CamerasPage),
  MonitoringDetailPage: () => import('./live-view.page').then((m) => m.LiveViewPage),
};
