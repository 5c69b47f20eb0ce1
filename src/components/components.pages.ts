/**
 * Maps each page name to a function that imports the page's module on demand and resolves to its
 * component class.
 */
export const COMPONENT_PAGES = {
  GallerModalPage: () => import('./media/galler-modal.page').then((m) => m.GallerModalPage),
  VideoModalPage: () => import('./media/video-modal.page').then((m) => m.VideoModalPage),
  ViewerPage: () => import('./files/viewer.page').then((m) => m.ViewerPage),
  FileDownloadPage: () => import('./files/file-download.page').then((m) => m.FileDownloadPage),
  RecordingModalPage: () => import('./voice/recording-modal.page').then((m) => m.RecordingModalPage),
};
