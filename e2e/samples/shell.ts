/**
 * Gives sample parameters for the browser and guide pages.
 */
export const shell: Record<string, object> = {
  BrowserPage: { browser: { title: '隐私政策', link: 'http://127.0.0.1:8101/privacy/index.html' } },
  GuidePage: { guide: 2 },
};
