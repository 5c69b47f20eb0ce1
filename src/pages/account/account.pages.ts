/**
 * Maps page names to loaders whose dynamic imports fetch a page's module on the first call.
 */
export const ACCOUNT_PAGES = {
  LoginVcodePage: () => import('./login-vcode.page').then((m) => m.LoginVcodePage),
  AuthVcodePage: () => import('./auth-vcode.page').then((m) => m.AuthVcodePage),
};
