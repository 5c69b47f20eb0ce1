export const SHELL_PAGES = {
  WelcomePage: () => import('./welcome.page').then((m) => m.WelcomePage),
  TabsPage: () => import('./tabs.page').then((m) => m.TabsPage),
  AppsPage: () => import('./apps.page').then((m) => m.AppsPage),
  BrowserPage: () => import('./browser.page').then((m) => m.BrowserPage),
};
