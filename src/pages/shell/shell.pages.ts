export const SHELL_PAGES = {
  WelcomePage: () => import('./welcome.page').then((m) => m.WelcomePage),
  TabsPage: () => import('./tabs.page').then((m) => m.TabsPage),
};
