/** The loudspeakers of a school. */
export const BROADCAST_PAGES = {
  BroadcastPage: () => import('./console.page').then((m) => m.BroadcastPage),
  BroadcastRegionPage: () => import('./region.page').then((m) => m.BroadcastRegionPage),
};
