export const RELATION_PAGES = {
  ScanPage: () => import('./scan.page').then((m) => m.ScanPage),
};
