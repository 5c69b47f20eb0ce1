/**
 * Maps page names to functions that load the page classes. Each `import()` runs only when its
 * function is called, so pages load on demand.
 */
export const SHELL_PAGES = {
  WelcomePage: () => import('./welcome.page').then((m) => m.WelcomePage),
  TabsPage: () => import('./tabs.page').then((m) => m.TabsPage),
  GuidePage: () => import('./guide.page').then((m) => m.GuidePage),
  HomePage: () => import('./home.page').then((m) => m.HomePage),
  AgreementPage: () => import('./agreement.page').then((m) => m.AgreementPage),
  AppsPage: () => import('./apps.page').then((m) => m.AppsPage),
  BrowserPage: () => import('./browser.page').then((m) => m.BrowserPage),
};
