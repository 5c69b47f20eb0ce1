/**
 * Gives sample parameters for the pages that show, play, download or record media. The gallery
 * gets a picture and a clip in one list.
 */
const photos = [{ url: '/storage/photo/灭火器过期.jpg' }, { url: '/storage/clip/操场演练.mp4' }];

export const components: Record<string, object> = {
  GallerModalPage: { photos },
  VideoModalPage: { url: '/storage/clip/操场演练.mp4' },
  ViewerPage: { data: { id: 'v1', fileName: '操场演练.mp4', fileUrl: '/storage/clip/操场演练.mp4' } },
  FileDownloadPage: { data: { id: 'v2', fileName: '检查表.xlsx', fileUrl: '/storage/document/检查表.xlsx' } },
  RecordingModalPage: {},
};
