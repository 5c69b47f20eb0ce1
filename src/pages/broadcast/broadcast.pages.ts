/**
 * Maps the names used to navigate to and preload pages to dynamic imports, so that page code loads
 * on request.
 */
export const BROADCAST_PAGES = {
  BroadcastPage: () => import('./console.page').then((m) => m.BroadcastPage),
  BroadcastRegionPage: () => import('./region.page').then((m) => m.BroadcastRegionPage),
  BroadcastEditPage: () => import('./recordings-editor.page').then((m) => m.RecordingsEditorPage),
  BroadcastRecordModelPage: () => import('./recording-studio.page').then((m) => m.RecordingStudioPage),
};
