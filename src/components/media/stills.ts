/** A still of a clip, for a storage that makes none. Rejects when the clip can't be read. */
export function firstFrame(url: string): Promise<string> {
  const video = document.createElement('video');
  return new Promise<string>((resolve, reject) => {
    // The browser lets a picture of the clip be read only if the storage allows it.
    video.crossOrigin = 'anonymous';
    video.muted = true;
    video.playsInline = true;
    video.preload = 'auto';
    video.onerror = reject;
    video.onloadeddata = () => {
      const canvas = document.createElement('canvas');
      canvas.width = 240;
      canvas.height = (240 * video.videoHeight) / video.videoWidth;
      try {
        canvas.getContext('2d')?.drawImage(video, 0, 0, canvas.width, canvas.height);
        resolve(canvas.toDataURL('image/jpeg', 0.5));
      } catch (error) {
        reject(error);
      }
    };
    video.src = url;
  }).finally(() => {
    // A phone has only a few decoders.
    video.removeAttribute('src');
    video.load();
  });
}

/** Stand-in until the storage service brings its own. */
export function getVideoCoverImage(url: string): string {
  return `${url}${url.includes('?') ? '&' : '?'}x-oss-process=video/snapshot,t_10000,w_500,h_0,m_fast,f_jpg`;
}
