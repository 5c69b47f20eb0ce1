import { effect, linkedSignal, type Signal } from '@angular/core';
import { deployment } from '../../core/deployment';
import { withQuery } from '../../core/texts/texts';

/** Requests the frame at 10 s, or the last frame of a shorter video. */
const SNAPSHOT = 'x-oss-process=video/snapshot,t_10000,w_500,h_0,m_fast,f_jpg';

/** Returns the URL of a video's cover picture. Local files and some storages have none. */
export function getVideoCoverImage(url: string): string | undefined {
  if (url.startsWith('blob:') || url.split('/')[2]?.includes(deployment.obsHost ?? 'myhuaweicloud')) return undefined;
  return withQuery(url, SNAPSHOT);
}

export interface AttachmentImage {
  /** The `src` of an `img` element; undefined if there is no picture. */
  readonly source: Signal<string | undefined>;
  /** Call this when the `img` element can't load the picture. */
  failed(): void;
}

/** Provides a picture for an attachment. For a video without a cover picture, this is an early frame. */
export function attachmentImage(url: () => string | undefined, isVideo: () => boolean): AttachmentImage {
  const source = linkedSignal(() => {
    const address = url();
    return address && isVideo() ? getVideoCoverImage(address) : address;
  });
  effect(() => {
    const address = url();
    if (!address || !isVideo() || source()) return;
    firstFrame(address).then(
      (frame) => url() === address && source.set(frame),
      (error) => console.debug('no video frame:', error),
    );
  });
  return { source: source.asReadonly(), failed: () => source.set(undefined) };
}

async function firstFrame(url: string): Promise<string> {
  const video = document.createElement('video');
  // Without CORS, a canvas can't read the video.
  video.crossOrigin = 'anonymous';
  video.muted = true;
  video.playsInline = true;
  video.preload = 'metadata';
  try {
    await new Promise((resolve, reject) => {
      video.onloadeddata = resolve;
      video.onerror = reject;
      // Many videos begin with a black frame.
      video.src = `${url}#t=0.5`;
    });
    // Many Android phones load only the sound of iPhone videos (HEVC).
    if (!video.videoWidth) throw new Error('no readable picture');
    const canvas = document.createElement('canvas');
    canvas.width = 240;
    canvas.height = (240 * video.videoHeight) / video.videoWidth;
    canvas.getContext('2d')?.drawImage(video, 0, 0, canvas.width, canvas.height);
    return canvas.toDataURL('image/jpeg', 0.5);
  } finally {
    // Frees the video decoder, as phones have only a few.
    video.removeAttribute('src');
    video.load();
  }
}
